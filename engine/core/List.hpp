/*
 * Holds two containers: a vector with checked int indexes, and a map that remembers the order of
 * its keys. List sends its indexes through Checked, which throws before the vector is touched.
 * OrderedMap keeps the entries in a deque and, beside it, each key's place in that deque. The two
 * must change together: a place that is off by one gives the value of another key.
 */
#pragma once
#include <algorithm>
#include <deque>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Faults.hpp"

namespace engine {

// The index is signed, so that -1 is reported as -1.
[[noreturn]] void ThrowIndex(long long index, size_t count);

// A row of values whose every access is checked.
template <class T>
struct List : std::vector<T> {
  using std::vector<T>::vector;

  int Count() const { return static_cast<int>(this->size()); }
  bool Contains(const T& value) const { return IndexOf(value) >= 0; }
  // The first equal element, or -1: in {4, 7, 7} the 7 is at 1.
  int IndexOf(const T& value) const {
    auto found = std::find(this->begin(), this->end(), value);
    return found == this->end() ? -1 : static_cast<int>(found - this->begin());
  }
  // Taken by value, so an element of this same list can be added even if the row moves to make
  // room.
  void Add(T value) { this->push_back(std::move(value)); }
  void RemoveAt(int index) { this->erase(this->begin() + Checked(index)); }
  // Takes out the first equal element only. The value may be an element of this list, as it is not
  // read after the erasing.
  bool Remove(const T& value) {
    int index = IndexOf(value);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }

  // The vector's own reference type, because a list of bool gives a proxy and not a bool&.
  typename std::vector<T>::reference operator[](int index) { return std::vector<T>::operator[](Checked(index)); }
  typename std::vector<T>::const_reference operator[](int index) const {
    return std::vector<T>::operator[](Checked(index));
  }
  typename std::vector<T>::reference front() { return (*this)[0]; }
  typename std::vector<T>::const_reference front() const { return (*this)[0]; }
  // On an empty list the index is -1, so this throws, as pop_back does.
  typename std::vector<T>::reference back() { return (*this)[Count() - 1]; }
  typename std::vector<T>::const_reference back() const { return (*this)[Count() - 1]; }
  void pop_back() { RemoveAt(Count() - 1); }

 private:
  int Checked(int index) const {
    if (index < 0 || static_cast<size_t>(index) >= this->size()) ThrowIndex(index, this->size());
    return index;
  }
};

// A map that keeps the order in which its keys were first written.
template <class K, class V>
class OrderedMap {
 public:
  using Entry = std::pair<K, V>;

  OrderedMap() = default;
  // A key given twice keeps its first place and takes the last value: {a, 1}, {b, 2}, {a, 3}
  // becomes a = 3, b = 2.
  OrderedMap(std::initializer_list<Entry> entries) {
    for (auto& entry : entries) Set(entry.first, entry.second);
  }

  int Count() const { return static_cast<int>(entries.size()); }
  bool Has(const K& key) const { return places.contains(key); }
  // The pointer outlasts the adding of keys, but not Clear or the removal of its key, and Remove
  // may shift other entries under it.
  const V* Find(const K& key) const {
    auto found = places.find(key);
    return found == places.end() ? nullptr : &entries[found->second].second;
  }
  V* Find(const K& key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
  V Get(const K& key, V fallback) const {
    auto found = Find(key);
    return found ? *found : std::move(fallback);
  }
  void Set(const K& key, V value) { (*this)[key] = std::move(value); }
  // Writing makes a missing key; reading one throws.
  V& operator[](const K& key) {
    // A new key gets the present count as its place, which is where emplace_back then puts it: the
    // third key gets 2.
    auto [place, added] = places.try_emplace(key, entries.size());
    if (added) entries.emplace_back(key, V{});
    return entries[place->second].second;
  }
  const V& operator[](const K& key) const {
    auto found = Find(key);
    if (!found) throw MissingKey("no such key in the map");
    return *found;
  }
  bool Remove(const K& key) {
    auto found = places.find(key);
    if (found == places.end()) return false;
    // Read before the erasing, which ends the iterator.
    size_t index = found->second;
    places.erase(found);
    entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(index));
    // The comparison counts as 0 or 1, so entries behind the gap move up by one: with a, b, c at
    // 0, 1, 2, removing a leaves b at 0 and c at 1.
    for (auto& place : places) place.second -= place.second > index;
    return true;
  }
  void Clear() { entries.clear(), places.clear(); }
  // Order counts: the same pairs written in another order are not equal.
  bool operator==(const OrderedMap& other) const { return entries == other.entries; }

  // Entries are read-only here, since a changed key would no longer match its place.
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }
  const Entry& At(int index) const {
    if (index < 0 || index >= Count()) ThrowIndex(index, entries.size());
    return entries[static_cast<size_t>(index)];
  }

 private:
  std::deque<Entry> entries;  // they stay where they are when others are made: map["a"] = map["b"]
  std::unordered_map<K, size_t> places;
};

}  // namespace engine
