#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Event.hpp"

namespace engine {

// Small values that outlive the run. A missing key or another stored type gives the caller's default.
namespace Preferences {

int32_t GetInt(const std::string& key, int32_t fallback = 0);
float GetFloat(const std::string& key, float fallback = 0);  // bit by bit as it was stored
std::string GetText(const std::string& key, const std::string& fallback = {});
void SetInt(const std::string& key, int32_t value);
void SetFloat(const std::string& key, float value);
void SetText(const std::string& key, std::string value);
bool Has(const std::string& key);
void Delete(const std::string& key);
void DeleteAll();
// Raised before each write. Who keeps values elsewhere sets them now: what was changed together is written together.
inline Event<> OnWriting;

// At once; otherwise changes are written at the end of a frame, at most once a second. False: not all is in the file.
bool Save();
// The same, but nobody waits for the disk where frames come in real time: another thread writes, one file after
// another.
void SaveAside();
inline bool mayWriteAside = false;
// Nothing can be set any more.
void Seal();

// Reads the file. Of a damaged one all that is sound is taken, the rest from the copy before it, and it is kept.
void Open(const std::string& file);
void WriteChanges();

}  // namespace Preferences

}  // namespace engine

using namespace engine;
