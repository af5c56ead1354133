#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A date and time, in steps of 100 ns since 1 January of the year 1. Saves contain this number.
struct Date {
  std::int64_t ticks = 0;

  static Date utc();
  static Date local();
  // For tests: stops both clocks at this date, or lets them run again if it is empty.
  static void pretend(std::optional<Date> now);
  // Sets both clocks to this date, from which they keep running.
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

  // "2024-03-01T08:05:00.1234567Z", for a date in UTC. Any other text gives an empty result.
  std::string toIso() const;
  static std::optional<Date> fromIso(std::string_view text);
  // As in HTTP headers: "Fri, 01 Mar 2024 08:05:00 GMT".
  std::string toHttp() const;
  static std::optional<Date> fromHttp(std::string_view text);

  friend auto operator<=>(Date, Date) = default;
};

}  // namespace engine
