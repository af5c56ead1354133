#include "services/accounts.h"

#include <sodium.h>
#include <utf8proc.h>

#include <climits>
#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "services/identity.h"

namespace services {

namespace {

constexpr std::size_t longestText = 100, shortestPassword = 6, longestPassword = 25;
constexpr int secretBytes = 32, shortestName = 3, longestName = 20;
// Limits for each account
constexpr int mostDevices = 16;  // signed in, and linked
constexpr std::size_t mostValues = 100, mostBytes = 1 << 20;
constexpr int rememberedAdjustments = 100;

void refuseUnless(bool good) {
  if (!good) throw Accounts::Refusal::BadRequest;
}

// For random secrets, which cannot be guessed, so a fast hash is enough.
std::string hashOf(const std::string& secret) {
  unsigned char hash[crypto_generichash_BYTES];
  crypto_generichash(hash, sizeof hash, reinterpret_cast<const unsigned char*>(secret.data()),
                     secret.size(), nullptr, 0);
  return toHex({reinterpret_cast<const char*>(hash), sizeof hash});
}

// The turn to hash a password, which takes much memory and time on purpose. Only one runs at a
// time. A few callers can wait, each only once, so that threads remain for other requests. Callers
// who would wait for too long are refused: otherwise, the game would give up, and the player would
// have an account without knowing.
class HashTurn {
 public:
  explicit HashTurn(Caller caller) {
    constexpr std::size_t longestLine = 4;
    constexpr std::chrono::seconds patience(4);
    const auto isFirstOfHis = [&] { return std::ranges::count(line_, caller) == 0; };
    std::unique_lock lock(mutex_);
    if (!changed_.wait_for(lock, patience, isFirstOfHis) || line_.size() >= longestLine)
      throw Accounts::Refusal::Busy;
    line_.push_back(caller);
    changed_.wait(lock, [&] { return line_.front() == caller; });
  }
  ~HashTurn() {
    {
      std::lock_guard lock(mutex_);
      line_.pop_front();
    }
    changed_.notify_all();
  }
  HashTurn(const HashTurn&) = delete;
  HashTurn& operator=(const HashTurn&) = delete;

 private:
  static inline std::mutex mutex_;
  static inline std::condition_variable changed_;
  static inline std::deque<Caller> line_;
};

std::string slowHashOf(const std::string& password, Caller caller) {
  const HashTurn turn(caller);
  char hash[crypto_pwhash_STRBYTES];
  if (crypto_pwhash_str_alg(hash, password.data(), password.size(),
                            crypto_pwhash_OPSLIMIT_INTERACTIVE, crypto_pwhash_MEMLIMIT_INTERACTIVE,
                            crypto_pwhash_ALG_ARGON2ID13) != 0)
    throw std::runtime_error("too little memory for a password");
  return hash;
}

bool isPassword(const std::string& password, const std::string& hash, Caller caller) {
  const HashTurn turn(caller);
  return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

// Returns the same text for all spellings that count as the same name.
std::string folded(const std::string& text) {
  utf8proc_uint8_t* result = nullptr;
  const auto length = utf8proc_map(
      reinterpret_cast<const utf8proc_uint8_t*>(text.data()), utf8proc_ssize_t(text.size()),
      &result, utf8proc_option_t(UTF8PROC_CASEFOLD | UTF8PROC_COMPOSE | UTF8PROC_REJECTNA));
  const std::unique_ptr<utf8proc_uint8_t, decltype(&std::free)> owner(result, std::free);
  refuseUnless(length >= 0);
  return {reinterpret_cast<const char*>(result), std::size_t(length)};
}

enum class Letters { AndDigits, Any };

using Signs = std::vector<utf8proc_int32_t>;

// Many emoji consist of pictures with invisible joiners and colours, which are only allowed there.
bool isPartOfEmoji(const Signs& signs, std::size_t i) {
  constexpr utf8proc_int32_t joiner = 0x200d, colour = 0xfe0f, key = 0x20e3;
  const auto is = [&](std::size_t at, utf8proc_int32_t first, utf8proc_int32_t last) {
    return at < signs.size() && signs[at] >= first && signs[at] <= last;
  };
  const auto isPicture = [&](std::size_t at) {
    return at < signs.size() && utf8proc_get_property(signs[at])->boundclass ==
                                    UTF8PROC_BOUNDCLASS_EXTENDED_PICTOGRAPHIC;
  };
  const std::size_t before = i - 1;  // for the first one: beyond the end
  if (signs[i] == colour) return isPicture(before) || (is(before, '#', '9') && is(i + 1, key, key));
  const bool isSkin = is(before, 0x1f3fb, 0x1f3ff);
  return signs[i] == joiner && isPicture(i + 1) &&
         (isPicture(before) || is(before, colour, colour) || isSkin);
}

bool isName(const std::string& text, Letters allowed) {
  Signs signs(text.size());
  const auto count = utf8proc_decompose(reinterpret_cast<const utf8proc_uint8_t*>(text.data()),
                                        utf8proc_ssize_t(text.size()), signs.data(),
                                        utf8proc_ssize_t(signs.size()), utf8proc_option_t(0));
  if (count < 0) return false;
  signs.resize(std::size_t(count));
  int length = 0;
  bool isBlank = true;
  for (std::size_t i = 0; i < signs.size(); ++i) {
    const utf8proc_int32_t c = signs[i];
    constexpr utf8proc_int32_t emptyBraille = 0x2800;
    const auto category = utf8proc_category(c);
    const bool isSeen = category >= UTF8PROC_CATEGORY_LU && category < UTF8PROC_CATEGORY_ZS &&
                        !utf8proc_get_property(c)->ignorable && c != emptyBraille;
    const bool isPlain = isSeen && category <= UTF8PROC_CATEGORY_NO;
    if (allowed == Letters::Any && isPartOfEmoji(signs, i)) continue;
    if (allowed == Letters::AndDigits ? !isPlain : !isSeen && c != ' ') return false;
    isBlank &= !isSeen;
    ++length;
  }
  return !isBlank && length >= shortestName && length <= longestName;
}

bool isEmail(const std::string& text) {
  return text.size() > 3 && text.size() <= longestText && text.find('@') != text.npos &&
         text.find_first_of(" \t\r\n") == text.npos;
}

// Emails are only stored as hashes, since the server never sends any.
std::string keyOf(const std::string& email) { return hashOf(folded(email)); }

// Replaces the readable emails of older servers' databases with hashes: all or none.
void hideEmails(Database& database) {
  const auto readable = database.run("SELECT id, email FROM accounts WHERE email LIKE '%@%'");
  if (readable.empty()) return;
  database.run("PRAGMA secure_delete = ON");  // otherwise, the file would still contain them
  database.run("BEGIN IMMEDIATE");
  for (const Database::Row& row : readable)
    database.run("UPDATE accounts SET email = ? WHERE id = ?", {hashOf(row[1]), row[0]});
  database.run("COMMIT");
}

void forgetOldest(Database& database, const std::string& table, const std::string& account,
                  int kept) {
  database.run("DELETE FROM " + table + " WHERE account = ?1 AND rowid NOT IN (SELECT rowid FROM " +
                   table + " WHERE account = ?1 ORDER BY rowid DESC LIMIT " + std::to_string(kept) +
                   ")",
               {account});
}

bool hasRightLength(const std::string& password) {
  return password.size() >= shortestPassword && password.size() <= 4 * longestPassword;
}

}  // namespace

Accounts::Accounts(Database& database, Limits* limits) : database_(database), limits_(limits) {
  if (sodium_init() < 0) throw std::runtime_error("this machine cannot keep secrets");
  for (const char* table :
       {"accounts (id TEXT PRIMARY KEY, email TEXT UNIQUE, password TEXT, "
        "nameKey TEXT UNIQUE, name TEXT, shownName TEXT)",
        "devices (device TEXT PRIMARY KEY, account TEXT)",
        "tickets (ticket TEXT PRIMARY KEY, account TEXT)",
        "account_values (account TEXT, kind TEXT, name TEXT, value TEXT, "
        "PRIMARY KEY (account, kind, name))",
        "adjustments (account TEXT, operation TEXT, currency TEXT, amount TEXT, "
        "PRIMARY KEY (account, operation))"})
    database_.run(std::string("CREATE TABLE IF NOT EXISTS ") + table);
  hideEmails(database_);
  // A trigger, so that the balance changes in the same transaction that stores the operation.
  database_.run(
      "CREATE TRIGGER IF NOT EXISTS adjusted AFTER INSERT ON adjustments BEGIN "
      "INSERT INTO account_values VALUES (NEW.account, 'currency', NEW.currency, NEW.amount) "
      "ON CONFLICT DO UPDATE SET value = value + excluded.value; END");
}

// --- Signing in and out ---

Accounts::Profile Accounts::registerUser(const std::string& email, const std::string& password,
                                         const std::string& name, Caller caller) {
  refuseUnless(isEmail(email) && hasRightLength(password) && isName(name, Letters::AndDigits));
  const std::string id = randomHex(8), emailKey = keyOf(email), nameKey = folded(name);
  const auto made =
      database_.run("INSERT OR IGNORE INTO accounts VALUES (?, ?, ?, ?, ?, ?) RETURNING id",
                    {id, emailKey, slowHashOf(password, caller), nameKey, name, name});
  if (!made.empty()) return welcome(id);
  const bool known = !database_.run("SELECT id FROM accounts WHERE nameKey = ?", {nameKey}).empty();
  throw known ? Refusal::NameTaken : Refusal::EmailTaken;
}

Accounts::Profile Accounts::signIn(const std::string& email, const std::string& password,
                                   Caller caller) {
  refuseUnless(isEmail(email) && hasRightLength(password));
  const auto found =
      database_.run("SELECT id, password FROM accounts WHERE email = ?", {keyOf(email)});
  if (found.empty()) throw Refusal::Unknown;
  if (!isPassword(password, found[0][1], caller)) throw Refusal::WrongPassword;
  return welcome(found[0][0]);
}

Accounts::Profile Accounts::signInDevice(const std::string& device) {
  const auto found =
      database_.run("SELECT account FROM devices WHERE device = ?", {hashOf(device)});
  if (found.empty()) throw Refusal::Unknown;
  return welcome(found[0][0]);
}

void Accounts::leave(const std::string& ticket) {
  database_.run("DELETE FROM tickets WHERE ticket = ?", {hashOf(ticket)});
}

Accounts::Profile Accounts::welcome(const std::string& account) {
  Profile profile = profileOf(account);
  profile.ticket = randomHex(secretBytes);
  database_.run("INSERT INTO tickets VALUES (?, ?)", {hashOf(profile.ticket), account});
  forgetOldest(database_, "tickets", account, mostDevices);
  return profile;
}

std::string Accounts::accountOf(const std::string& ticket) {
  const auto found =
      database_.run("SELECT account FROM tickets WHERE ticket = ?", {hashOf(ticket)});
  if (found.empty()) throw Refusal::NoTicket;
  return found[0][0];
}

// --- The account itself ---

Accounts::Profile Accounts::profileOf(const std::string& account) {
  const auto found =
      database_.run("SELECT id, name, shownName FROM accounts WHERE id = ?", {account});
  if (found.empty()) throw Refusal::Unknown;
  return {found[0][0], found[0][1], found[0][2], {}};
}

Accounts::Profile Accounts::profile(const std::string& ticket) {
  return profileOf(accountOf(ticket));
}

std::string Accounts::rename(const std::string& ticket, const std::string& shownName) {
  const std::string account = accountOf(ticket);
  refuseUnless(isName(shownName, Letters::Any));
  database_.run("UPDATE accounts SET shownName = ? WHERE id = ?", {shownName, account});
  return shownName;
}

void Accounts::link(const std::string& ticket, const std::string& device) {
  const std::string account = accountOf(ticket);
  refuseUnless(device.size() == 2 * secretBytes);  // a shorter secret could be guessed
  database_.run("INSERT OR REPLACE INTO devices VALUES (?, ?)", {hashOf(device), account});
  forgetOldest(database_, "devices", account, mostDevices);
}

void Accounts::unlink(const std::string& ticket, const std::string& device) {
  database_.run("DELETE FROM devices WHERE device = ? AND account = ?",
                {hashOf(device), accountOf(ticket)});
}

// --- Stored data ---

namespace {

using Json = nlohmann::json;

std::mutex storing;  // otherwise, simultaneous requests could exceed the limits together

void refuseTooMany(Database& database, const std::string& account, std::size_t more,
                   std::size_t bytes = 0) {
  const auto held = database.run(
      "SELECT count(*), coalesce(sum(length(CAST(value AS BLOB))), 0) FROM account_values WHERE "
      "account = ?",
      {account});
  if (std::stoul(held[0][0]) + more > mostValues || std::stoul(held[0][1]) + bytes > mostBytes)
    throw Accounts::Refusal::TooMuchStored;
}

// Returns by how many bytes the values would enlarge the account.
double growth(Database& database, const std::string& account, const std::string& kind,
              const std::string& values) {
  const auto found = database.run(
      "SELECT sum(length(CAST(new.value AS BLOB)) - coalesce(length(CAST(old.value AS BLOB)), 0)) "
      "FROM json_each(?) AS new LEFT JOIN account_values AS old "
      "ON old.account = ? AND old.kind = ? AND old.name = new.key",
      {values, account, kind});
  return std::max(0., std::atof(found[0][0].c_str()));
}

std::vector<Database::Row> held(Database& database, const std::string& account, const char* kind) {
  return database.run("SELECT name, value FROM account_values WHERE account = ? AND kind = ?",
                      {account, kind});
}

}  // namespace

// Stores all values or, when the server is stopped, none.
template <class Values>
void Accounts::store(const std::string& account, const char* kind, const Values& values,
                     Caller caller) {
  for (const auto& [name, value] : values) refuseUnless(name.size() <= longestText);
  const std::string all = Json(values).dump();
  const std::lock_guard lock(storing);
  refuseTooMany(database_, account, values.size(), all.size());
  if (limits_ &&
      !limits_->allow(caller, storedBytes, Limits::now(), growth(database_, account, kind, all)))
    throw Refusal::Busy;
  database_.run("INSERT OR REPLACE INTO account_values SELECT ?, ?, key, value FROM json_each(?)",
                {account, kind, all});
}

Accounts::Texts Accounts::read(const std::string& ticket, const std::vector<std::string>& keys) {
  Texts texts;
  for (const Database::Row& row : database_.run(
           "SELECT name, value FROM account_values WHERE account = ? AND kind = 'data' AND name IN "
           "(SELECT value FROM json_each(?))",
           {accountOf(ticket), Json(keys).dump()}))
    texts[row[0]] = row[1];
  return texts;
}

void Accounts::write(const std::string& ticket, const Texts& values, Caller caller) {
  store(accountOf(ticket), "data", values, caller);
}

Accounts::Numbers Accounts::balances(const std::string& ticket) {
  Numbers numbers;
  for (const Database::Row& row : held(database_, accountOf(ticket), "currency"))
    numbers[row[0]] = int(std::clamp<long>(std::atol(row[1].c_str()), -INT_MAX, INT_MAX));
  return numbers;
}

void Accounts::adjust(const std::string& ticket, const std::string& operation,
                      const std::string& currency, int amount) {
  const std::string account = accountOf(ticket);
  for (const std::string& text : {operation, currency})
    refuseUnless(!text.empty() && text.size() <= longestText);
  if (!database_
           .run("SELECT 1 FROM adjustments WHERE account = ? AND operation = ?",
                {account, operation})
           .empty())
    return;
  const std::lock_guard lock(storing);
  refuseTooMany(database_, account, 1);
  database_.run("INSERT INTO adjustments VALUES (?, ?, ?, ?) ON CONFLICT DO NOTHING",
                {account, operation, currency, std::to_string(amount)});
  forgetOldest(database_, "adjustments", account, rememberedAdjustments);
}

void Accounts::report(const std::string& ticket, const Numbers& statistics, Caller caller) {
  store(accountOf(ticket), "statistic", statistics, caller);
}

void Accounts::claim(const std::string& ticket, const std::string& device, const std::string& name,
                     int number) {
  const std::string account = accountOf(ticket),
                    claim = std::to_string(number) + " " + hashOf(device);
  refuseUnless(name.size() <= longestText);
  const std::lock_guard lock(storing);
  refuseTooMany(database_, account, 1);
  database_.run(
      "INSERT INTO account_values VALUES (?, 'claim', ?, ?) ON CONFLICT DO UPDATE "
      "SET value = excluded.value WHERE CAST(value AS INTEGER) < CAST(excluded.value AS INTEGER)",
      {account, name, claim});
  if (database_
          .run("SELECT 1 FROM account_values "
               "WHERE account = ? AND kind = 'claim' AND name = ? AND value = ?",
               {account, name, claim})
          .empty())
    throw Refusal::Claimed;
}

}  // namespace services
