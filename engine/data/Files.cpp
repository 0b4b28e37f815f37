/*
 * Reads whole files and replaces them so that half-written content does not stand under the real
 * name: Write fills a temporary file beside the target, flushes it and only then renames it. What
 * a process that died midway left behind is removed by DeleteLeftovers, which goes by ending and
 * age. Reading, writing and deleting throw when they fail, with the path in the message.
 */
#include "engine/data/Files.hpp"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/data/Hash.hpp"

namespace engine {
namespace {

namespace fs = std::filesystem;

constexpr const char* TemporaryEnding = ".new";
// A younger temporary file may belong to another process that is still writing it.
constexpr std::chrono::hours LongestWrite{1};

// Reads errno, so nothing that may change it can stand between the failed call and this one.
[[noreturn]] void Fail(const std::string& what, const std::string& path) {
  throw Fault(what + " \"" + path + "\": " + std::strerror(errno));
}

// The system may take fewer bytes than offered: if it takes 4 of 10, the next round offers the
// other 6.
void WriteAll(int file, std::string_view content, const std::string& path) {
  while (!content.empty()) {
    auto written = ::write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) Fail("cannot write", path);
    content.remove_prefix(static_cast<size_t>(written));
  }
  // Must come before the rename in Write, or a power loss could leave the real name on content
  // that never reached the disk.
  if (::fsync(file) != 0) Fail("cannot flush", path);
}

}  // namespace

bool Files::Exists(const std::string& path) {
  std::error_code fault;
  bool isFile = fs::is_regular_file(path, fault);
  // What cannot be looked at today may be there.
  return isFile || fault == std::errc::permission_denied || fault == std::errc::io_error;
}

std::string Files::Read(const std::string& path) {
  if (!Exists(path)) throw MissingFile("there is no file \"" + path + "\"");
  std::ifstream file(path, std::ios::binary);
  if (!file) Fail("cannot read", path);
  std::ostringstream content;
  content << file.rdbuf();
  // The failed insertion marks only the output stream; reading from the file itself sets its bad
  // bit on a real error, but not at a plain end.
  if (!content) file.peek();  // fails for an empty file too: a second look tells
  if (file.bad()) Fail("cannot read", path);
  return std::move(content).str();
}

List<std::string> Files::ReadLines(const std::string& path) {
  List<std::string> lines;
  std::istringstream content(Read(path));
  for (std::string line; std::getline(content, line);) {
    if (line.ends_with('\r')) line.pop_back();
    lines.push_back(line);
  }
  return lines;
}

void Files::Write(const std::string& path, std::string_view content, const std::string& keepAs) {
  auto folder = fs::path(path).parent_path().string();
  if (!folder.empty()) MakeFolder(folder);
  // Each process has its own: two that write at once must not mix.
  auto temporary = path + "." + std::to_string(::getpid()) + TemporaryEnding;
  int file = ::open(temporary.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (file < 0) Fail("cannot write", temporary);
  try {
    WriteAll(file, content, temporary);
  } catch (...) {
    ::close(file);
    ::unlink(temporary.c_str());
    // On a full disk the oldest copy gives way, unless it is the only one: what the player has won since counts more.
    if (keepAs.empty() || !Exists(path) || ::unlink(keepAs.c_str()) != 0) throw;
    // The old copy is gone now, so if this fails too, there is nothing left to unlink and the
    // fault is rethrown.
    return Write(path, content, keepAs);
  }
  ::close(file);
  // On a first write there is nothing to keep, and the write goes on without it.
  bool isKept = !keepAs.empty() && ::rename(path.c_str(), keepAs.c_str()) == 0;
  if (::rename(temporary.c_str(), path.c_str()) == 0) return;
  // The clean-up below may change errno, which Fail reads.
  int reason = errno;
  if (isKept) ::rename(keepAs.c_str(), path.c_str());
  ::unlink(temporary.c_str());
  errno = reason;
  Fail("cannot replace", path);
}

void Files::DeleteLeftovers(const std::string& folder) {
  std::error_code fault;
  for (auto& entry : fs::directory_iterator(folder, fault)) {
    auto age = fs::file_time_type::clock::now() - entry.last_write_time(fault);
    if (entry.path().extension() == TemporaryEnding && age > LongestWrite) fs::remove(entry.path(), fault);
  }
}

void Files::MakeFolder(const std::string& path) {
  std::error_code fault;
  bool isNew = fs::create_directories(path, fault);
  if (fault) throw Fault("cannot make the folder \"" + path + "\": " + fault.message());
  // A folder that was already there keeps its permissions.
  if (isNew) fs::permissions(path, fs::perms::owner_all, fault);
}

void Files::Delete(const std::string& path) {
  std::error_code fault;
  fs::remove_all(path, fault);
  if (fault) throw Fault("cannot delete \"" + path + "\": " + fault.message());
}

std::string Files::SafeName(std::string_view name) {
  std::string result;
  for (char c : name) {
    // A percent sign is not plain, so in a result it always marks an escape or the empty name. A
    // leading dot is escaped too, so no result is "." or "..".
    bool isPlain = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '-' || c == '_' ||
                   (c == '.' && !result.empty());
    result += isPlain ? std::string(1, c) : "%" + ToHex({&c, 1});
  }
  return result.empty() ? "%" : result;
}

bool Files::StaysBelow(std::string_view name) {
  if (name.empty() || name.front() == '/' || name.find('\0') != std::string_view::npos) return false;
  // Compares whole parts: "a..b" passes, while "a/../b" is refused although it would stay below.
  for (auto& part : fs::path(name))
    if (part == "..") return false;
  return true;
}

}  // namespace engine
