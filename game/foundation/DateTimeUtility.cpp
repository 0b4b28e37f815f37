/*
 * Asks a time server over NTP once and from then on derives the time from its answer and the app's
 * own clock, so later changes to the device's date don't matter. Start launches a worker that
 * sends the request, reads the reply and stores the time with the moment of asking. UtcNow adds
 * what has passed since that moment, and gives the device's time until an answer has come. One
 * lock guards the shared pair, as the worker writes it while others read.
 */
#include "game/foundation/DateTimeUtility.hpp"

#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <memory>
#include <mutex>

#include "game/foundation/FoundationSettings.hpp"

namespace PellucorGames::Jorbitt::Utilities {
namespace {

constexpr size_t PacketSize = 48;
constexpr int AnswerSeconds = 5;
constexpr int64_t SecondsUntil2036 = int64_t{1} << 32;  // when the counter begins anew

struct Sync {
  std::mutex lock;
  std::optional<Date> networkTime;
  double timeStamp = 0;
};
// Never destroyed, so a worker still busy while the app exits finds the lock intact.
Sync& TheSync() {
  static auto& sync = *new Sync;
  return sync;
}

// Blocks: only for workers.
std::string AskServer(const std::string& server) {
  addrinfo wanted{}, *found = nullptr;
  wanted.ai_family = AF_INET, wanted.ai_socktype = SOCK_DGRAM;
  if (int fault = getaddrinfo(server.c_str(), "123", &wanted, &found)) throw Fault(gai_strerror(fault));
  std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> address(found, freeaddrinfo);
  int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  if (socket < 0) throw Fault("there is no socket");
  // Closes the socket on each way out, the faults thrown below included.
  std::shared_ptr<void> closer(nullptr, [socket](void*) { ::close(socket); });
  timeval limit{AnswerSeconds, 0};
  // Without this limit a lost UDP packet would keep the worker in recv for good.
  setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
  std::string packet(PacketSize, '\0');
  packet[0] = 0x1B;  // version 3, client
  if (connect(socket, address->ai_addr, address->ai_addrlen) != 0 ||
      send(socket, packet.data(), packet.size(), 0) != static_cast<ssize_t>(PacketSize))
    throw Fault("the time server cannot be asked");
  auto length = recv(socket, packet.data(), packet.size(), 0);
  if (length < 0) throw Fault("the time server does not answer");
  packet.resize(static_cast<size_t>(length));
  return packet;
}

uint64_t BigEndian(std::string_view bytes) {
  uint64_t value = 0;
  for (char byte : bytes.substr(0, 4)) value = value << 8 | static_cast<uint8_t>(byte);
  return value;
}

}  // namespace

std::optional<Date> DateTimeUtility::ReadReply(std::string_view reply) {
  if (reply.size() < PacketSize) return std::nullopt;
  uint64_t seconds = BigEndian(reply.substr(40)), fraction = BigEndian(reply.substr(44));
  if (seconds == 0) return std::nullopt;
  // The counter starts at 1900 and overflows in 2036. A clear top bit is read as a time after
  // that, so small values get 2^32 seconds more.
  if (!(seconds >> 31)) seconds += SecondsUntil2036;
  // The fraction counts in units of 2^-32 seconds: 0x80000000 times 1000, shifted by 32, gives 500
  // milliseconds.
  uint64_t milliseconds = seconds * 1000 + (fraction * 1000 >> 32);
  return Date::Of(1900, 1, 1, 0, 0, 0, DateKind::Utc) +
         TimeSpan{static_cast<int64_t>(milliseconds) * TimeSpan::PerMillisecond};
}

void DateTimeUtility::Synchronise(const Date& networkTime, double requestedAt) {
  std::lock_guard guard(TheSync().lock);
  TheSync().networkTime = networkTime, TheSync().timeStamp = requestedAt;
}

// The unnamed guard lives until the end of the whole expression, so the lock is still held when
// has_value is read.
bool DateTimeUtility::Synced() { return std::lock_guard(TheSync().lock), TheSync().networkTime.has_value(); }

Date DateTimeUtility::UtcNow() {
  std::lock_guard guard(TheSync().lock);
  auto& sync = TheSync();
  // With 12:00:00 stored for second 10 of the run, second 70 gives 12:01:00.
  return sync.networkTime ? *sync.networkTime + TimeSpan::FromSeconds(Clock::SinceStart() - sync.timeStamp)
                          : Date::UtcNow();
}

Date DateTimeUtility::Now() { return UtcNow().ToLocal(); }

Task<Nothing> DateTimeUtility::SetNetworkTimeAsync() {
  // The moment is taken before the request leaves, so the time the answer needed on its way is
  // counted as passed.
  return Worker::Run([requestedAt = Clock::SinceStart(), server = FoundationSettings::Get().TimeServer] {
    auto time = ReadReply(AskServer(server));
    if (!time) throw Fault("the time server's answer holds no time");
    Synchronise(*time, requestedAt);
  });
}

namespace {

// Awaits the request so that its fault ends in the log; the device's time then stays in use.
Routine ReportFailure(Task<Nothing> request) {
  try {
    co_await request;
  } catch (const std::exception& fault) {
    LogOf("DateTimeUtility").Error("Failed to get NTP time.", fault);
  }
}

}  // namespace

void DateTimeUtility::Start() {
  if (usesNetwork) Routines::Start(ReportFailure(SetNetworkTimeAsync()));
}

}  // namespace PellucorGames::Jorbitt::Utilities
