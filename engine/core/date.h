#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A day with its time, as a count of 100 ns since midnight, 1 January of the year 1: saves hold it.
struct Date {
  std::int64_t ticks = 0;

  static Date utc();
  static Date local();
  // For tests: both clocks stand still at this date; none: they go again.
  static void pretend(std::optional<Date> now);
  // Both clocks go on from here, as if it were this date now.
  static void startAt(Date now);
  static Date of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

  int year() const;
  int month() const;      // 1 to 12
  int day() const;        // 1 to 31
  int dayOfYear() const;  // 1 to 366
  int hour() const;
  int minute() const;
  int second() const;
  double secondsSince(Date earlier) const { return double(ticks - earlier.ticks) / 1e7; }
  Date plusSeconds(double seconds) const { return {ticks + std::int64_t(seconds * 1e7)}; }

  // "2024-03-01T08:05:00.1234567Z", of a date in UTC. A text of any other form gives none.
  std::string toIso() const;
  static std::optional<Date> fromIso(std::string_view text);
  // "Fri, 01 Mar 2024 08:05:00 GMT", as servers write it.
  std::string toHttp() const;
  static std::optional<Date> fromHttp(std::string_view text);

  friend auto operator<=>(Date, Date) = default;
};

}  // namespace engine
