/*
 * Converts between ticks and calendar fields or text, and reads the clock. Calendar arithmetic is
 * left to std::chrono, by way of whole days counted from firstDay. Parsing goes from readNumbers()
 * through checked() to Date::of(). Both clocks return the pretended date if there is one;
 * otherwise local() builds on utc(), which adds `ahead`.
 */
#include "engine/core/date.h"

#include <chrono>
#include <ctime>

namespace engine {

namespace {

using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
using Days = std::chrono::days;
constexpr std::chrono::sys_days firstDay{std::chrono::year{1} / 1 / 1};

constexpr std::string_view months = "JanFebMarAprMayJunJulAugSepOctNovDec";

std::optional<Date> pretended;
std::int64_t ahead = 0;  // ticks to add to the computer's clock

Ticks timeOfDay(Date d) { return Ticks(d.ticks) % Days(1); }

std::chrono::sys_days dayOf(Date d) { return firstDay + std::chrono::floor<Days>(Ticks(d.ticks)); }
std::chrono::year_month_day calendar(Date d) { return dayOf(d); }

// Reads the numbers that stand where the form has zeros. All other characters must match the form,
// in which "?" stands for any character.
bool readNumbers(std::string_view text, std::string_view form, std::vector<int>& numbers) {
  if (text.size() != form.size()) return false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (form[i] == '0') {
      if (text[i] < '0' || text[i] > '9') return false;
      // A zero that does not follow another one begins a new number, so "2024-03" read with the
      // form "0000-00" gives 2024 and 3.
      if (!i || form[i - 1] != '0') numbers.push_back(0);
      numbers.back() = numbers.back() * 10 + (text[i] - '0');
    } else if (form[i] != '?' && form[i] != text[i]) {
      return false;
    }
  }
  return true;
}

std::optional<Date> checked(int year, int month, int day, int hour, int minute, int second) {
  std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                   std::chrono::day(unsigned(day))};
  // Rejects dates such as 30 February, and a second of 60. Negative values need no test, since
  // readNumbers() accepts digits only.
  if (year < 1 || !date.ok() || hour > 23 || minute > 59 || second > 59) return {};
  return Date::of(year, month, day, hour, minute, second);
}

}  // namespace

void Date::pretend(std::optional<Date> now) { pretended = now; }

void Date::startAt(Date now) {
  // local() includes the old shift, which has to be gone before the new one is measured. If the
  // computer's local time is 12:00 and the date says 15:00 that day, `ahead` becomes 3 hours.
  ahead = 0;
  ahead = now.ticks - local().ticks;
}

Date Date::utc() {
  if (pretended) return *pretended;
  // Converted to ticks first: nanoseconds since the year 1 would overflow.
  auto now = std::chrono::floor<Ticks>(std::chrono::system_clock::now());
  return {(now - firstDay).count() + ahead};
}

Date Date::local() {
  if (pretended) return *pretended;
  std::time_t now = std::time(nullptr);
  std::tm here{};
  localtime_r(&now, &here);
  // The offset is in seconds east of UTC, such as 3600 for one hour ahead.
  return utc().plusSeconds(double(here.tm_gmtoff));
}

// Does not check its arguments; for parsed text, checked() has done so.
Date Date::of(int year, int month, int day, int hour, int minute, int second) {
  std::chrono::sys_days date{std::chrono::year(year) / month / day};
  Ticks time =
      std::chrono::hours(hour) + std::chrono::minutes(minute) + std::chrono::seconds(second);
  return {(Ticks(date - firstDay) + time).count()};
}

int Date::year() const { return int(calendar(*this).year()); }
int Date::month() const { return int(unsigned(calendar(*this).month())); }
int Date::day() const { return int(unsigned(calendar(*this).day())); }
int Date::dayOfYear() const {
  // For 1 March 2024, 31 + 29 = 60 days have passed since 1 January, which makes it day 61.
  return int((dayOf(*this) - std::chrono::sys_days(calendar(*this).year() / 1 / 1)).count()) + 1;
}
int Date::hour() const { return int(timeOfDay(*this) / std::chrono::hours(1)); }
int Date::minute() const { return int(timeOfDay(*this) / std::chrono::minutes(1) % 60); }
int Date::second() const { return int(timeOfDay(*this) / std::chrono::seconds(1) % 60); }

std::string Date::toIso() const {
  char text[64];
  std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d.%07dZ", year(), month(), day(),
                hour(), minute(), second(), int(ticks % 10'000'000));
  return text;
}

std::optional<Date> Date::fromIso(std::string_view text) {
  std::vector<int> n;
  if (!readNumbers(text, "0000-00-00T00:00:00.0000000Z", n)) return {};
  std::optional<Date> date = checked(n[0], n[1], n[2], n[3], n[4], n[5]);
  // Seven decimals of a second are exactly ticks, so they need no scaling.
  if (date) date->ticks += n[6];
  return date;
}

std::string Date::toHttp() const {
  // In the order of c_encoding(), which counts from Sunday as 0.
  constexpr const char* weekdays[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
  char text[64];
  std::snprintf(text, sizeof text, "%s, %02d %.3s %04d %02d:%02d:%02d GMT",
                weekdays[std::chrono::weekday(dayOf(*this)).c_encoding()], day(),
                &months[std::size_t(3 * (month() - 1))], year(), hour(), minute(), second());
  return text;
}

std::optional<Date> Date::fromHttp(std::string_view text) {
  std::vector<int> n;
  if (!readNumbers(text, "???, 00 ??? 0000 00:00:00 GMT", n)) return {};
  std::size_t month = months.find(text.substr(8, 3));
  // A match across two names does not count: "anF" is found at 1, which is no multiple of 3. "Mar"
  // is found at 6 and gives 6 / 3 + 1 = 3. The weekday is not compared with the date.
  if (month == months.npos || month % 3) return {};
  return checked(n[1], int(month) / 3 + 1, n[0], n[2], n[3], n[4]);
}

}  // namespace engine
