/*
 * Reads a JSON file and those it refers to on a worker thread, then runs make on the main thread
 * while Get can answer from the results. The results are reachable only during that call; at other
 * times, and on other threads, Get parses the file itself.
 */
#include "engine/assets/ParsedFiles.hpp"

#include <map>

#include "engine/app/Engine.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Files.hpp"
#include "engine/time/Tasks.hpp"

namespace engine {
namespace {

using Parsed = std::map<std::string, std::shared_ptr<const Json>>;

// While something is made of them on the main thread.
const Parsed* ahead = nullptr;

struct AheadReader {
  void Read(const std::string& path) {
    auto file = Assets::FindIn(roots, path, {".json"});
    if (file.empty() || files->contains(file)) return;
    // The entry stands before the file is parsed, so files that refer to each other do not recurse
    // forever. Map entries do not move, so the reference outlasts the nested reads.
    auto& json = (*files)[file];
    try {
      json = std::make_shared<const Json>(ParseJson(Files::Read(file)));
      ReadReferred(*json);
    } catch (const std::exception&) {
      json = nullptr;  // whoever wants it reads it again, and says what is wrong
    }
  }
  void ReadReferred(const Json& json) {
    if (json.is_structured())
      for (auto& part : json) ReadReferred(part);
    else if (json.is_string() && json.get_ref<const std::string&>().find('/') != std::string::npos)
      Read(json.get_ref<const std::string&>());
  }

  List<std::string> roots;
  std::shared_ptr<Parsed> files = std::make_shared<Parsed>();
};

void MakeOnceRead(Task<std::shared_ptr<Parsed>> reading, std::function<void()> make) {
  // Asks again on a later frame instead of waiting, so the main thread goes on.
  if (!reading.IsDone()) return (void)Later(NoOwner, 0, [reading, make] { MakeOnceRead(reading, make); });
  auto files = reading.Result();
  ahead = files.get();
  Guarded("assets", make);
  ahead = nullptr;
}

}  // namespace

std::shared_ptr<const Json> ParsedFiles::Get(const std::string& file) {
  if (MainThread::IsCurrent() && ahead)
    if (auto found = ahead->find(file); found != ahead->end() && found->second) return found->second;
  return std::make_shared<const Json>(ParseJson(Files::Read(file)));
}

void ParsedFiles::ReadAhead(const std::string& path, std::function<void()> make) {
  if (!Engine::draws) return make();  // nobody sees a frame that takes longer
  AheadReader reader{Assets::Roots()};
  // The worker has its own copy of the roots, and the main thread touches the files only when the
  // task is done.
  MakeOnceRead(Worker::Run([reader, path]() mutable { return reader.Read(path), reader.files; }), std::move(make));
}

}  // namespace engine
