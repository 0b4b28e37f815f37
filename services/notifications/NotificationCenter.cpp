/*
 * Plays the phone's notification list: entries live in memory by id, each with a timer, and are
 * mirrored in a text file. Send stores an entry and Await starts its timer; when that ends,
 * Deliver marks or reschedules the entry, shows a banner and calls the listener. A click on the
 * banner goes to OpenGameBy, which leaves an intent for TakeLastIntent. Outside code paths reach
 * the entries through Entries, which reads the file on first use.
 */
#include "services/notifications/NotificationCenter.hpp"

#include "engine/app/App.hpp"
#include "engine/assets/Assets.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Json.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/Text.hpp"
#include "engine/ui/Widgets.hpp"
#include "services/StandInData.hpp"

ENUMERATION(PermissionStatus, NotRequested, Allowed, Denied, DeniedDontAskAgain, RequestPending,
            NotificationsBlockedForApp)
RECORD(PhoneNotification, title, text, smallIcon, largeIcon, intentData, fireTime, repeatAfter, autoCancel)

namespace {

constexpr const char *TableFile = "Notifications", *PermissionFile = "NotificationPermission";
constexpr float BannerSeconds = 8;

}  // namespace

NotificationCenter& NotificationCenter::Instance() {
  static auto& center = *new NotificationCenter;
  return center;
}

void NotificationCenter::Reset() {
  StandIn::Reset();
  // Also empties the stored table, since Remove writes what is left.
  Remove(false), Remove(true);
  permission = PermissionStatus::Allowed;
  onReceived = nullptr, lastIntent.reset();
}

PermissionStatus NotificationCenter::UserPermissionToPost() {
  Record("UserPermissionToPost");
  auto answer = StandInData::ReadTexts(PermissionFile).Get("answer", "");
  // The stored answer counts only while the status is NotRequested; a status set otherwise wins.
  if (permission == PermissionStatus::NotRequested) ParseEnum(answer, permission);
  return permission;
}

void NotificationCenter::RequestPermission() {
  Record("RequestPermission");
  permission = PermissionStatus::RequestPending;
  Answer([this] {
    auto card = Copy(Assets::Load<SceneObject>("StandIns/PermissionCard"), nullptr);
    Scenes::KeepOnOverlay(card);
    for (auto answer : {PermissionStatus::Allowed, PermissionStatus::Denied})
      card->Child(answer == PermissionStatus::Allowed ? "Card/Accept" : "Card/Deny")
          ->Get<Button>()
          ->click.Add(card, [this, card, answer] {
            Destroy(card);
            permission = answer;
            StandInData::WriteTexts(PermissionFile, {{"answer", EnumName(answer)}});
          });
  });
}

void NotificationCenter::RegisterChannel(const NotificationChannel& channel) {
  Record("RegisterChannel", channel.Id, channel.Name, channel.Description);
}

void NotificationCenter::Initialize(std::function<void(const Intent&)> callback) {
  Record("Initialize");
  onReceived = std::move(callback);
  // Called for its effect: the first call reads the table and starts the timers of what is not yet
  // due. The listener is already set by then.
  Entries();
}

std::optional<NotificationCenter::Intent> NotificationCenter::TakeLastIntent() {
  // Taking the intent clears it, so a second call gives none.
  return std::exchange(lastIntent, std::nullopt);
}

void NotificationCenter::Send(const PhoneNotification& notification, const std::string& channel, int id) {
  Record("Send", id, channel);
  auto& entry = Entries()[id];
  // An id may be in use already. Its old timer must stop before the handle is overwritten, or it
  // would deliver the new notification at the old time.
  entry.delivery.Stop();
  entry = {notification, false, {}};
  Await(id);
  Keep();
}

void NotificationCenter::CancelScheduled(int id) { Record("CancelScheduled", id), Remove(false, id); }
void NotificationCenter::CancelAllScheduled() { Record("CancelAllScheduled"), Remove(false); }
void NotificationCenter::CancelDisplayed(int id) { Record("CancelDisplayed", id), Remove(true, id); }
void NotificationCenter::CancelAllDisplayed() { Record("CancelAllDisplayed"), Remove(true); }

NotificationCenter::Status NotificationCenter::StatusOf(int id) {
  auto entry = Entries().Find(id);
  return !entry ? Status::Unknown : entry->isDelivered ? Status::Delivered : Status::Scheduled;
}

List<int> NotificationCenter::Scheduled() {
  List<int> ids;
  for (auto& [id, entry] : Entries())
    if (!entry.isDelivered) ids.push_back(id);
  return ids;
}

// The stand-in.

OrderedMap<int, NotificationCenter::Entry>& NotificationCenter::Entries() {
  // The flag is set before reading, so the table is read once even if it is empty. Entries that
  // cannot be parsed are skipped.
  if (std::exchange(isRead, true)) return entries;
  for (auto& [key, text] : StandInData::ReadTexts(TableFile)) {
    int id = 0;
    std::shared_ptr<PhoneNotification> notification;
    if (!ParseInt(key, id) || !Guarded("notification", [&] { notification = FromJson<PhoneNotification>(text); }) ||
        !notification)
      continue;
    // What was due while the game was closed lies in the phone's list.
    bool isDelivered = notification->fireTime <= Date::Now();
    // Must precede Await, which looks the entry up by id to find its time.
    entries.Set(id, {*notification, isDelivered, {}});
    if (!isDelivered) Await(id);
  }
  return entries;
}

// Only the notifications are written. Whether one was delivered is worked out from its time on the
// next reading.
void NotificationCenter::Keep() {
  OrderedMap<std::string, std::string> texts;
  for (auto& [id, entry] : entries) texts.Set(std::to_string(id), ToJsonText(entry.notification));
  StandInData::WriteTexts(TableFile, texts);
}

// Without an id, it removes all entries in the given state; with one, only that entry, and only if
// its state matches. Nothing is written when nothing matched.
void NotificationCenter::Remove(bool isDelivered, std::optional<int> id) {
  List<int> gone;
  for (auto& [key, entry] : Entries())
    if (entry.isDelivered == isDelivered && (!id || key == *id)) gone.push_back(key);
  if (gone.empty()) return;
  // Keys were gathered first so that the loop above does not change the map it walks. The timer
  // must stop too, or Deliver would later make an empty entry through entries[id].
  for (int key : gone) entries[key].delivery.Stop(), entries.Remove(key);
  Keep();
}

void NotificationCenter::Await(int id) {
  auto& entry = entries[id];
  auto seconds = static_cast<float>((entry.notification.fireTime - Date::Now()).TotalSeconds());
  // A time already past gives a wait of 0 rather than a negative one.
  entry.delivery = Later(NoOwner, std::max(seconds, 0.0f), [this, id] { Deliver(id); });
}

// Any status but Allowed, even a question still open, drops the entry, and a repeating one is then
// not rescheduled.
void NotificationCenter::Deliver(int id) {
  if (permission != PermissionStatus::Allowed) return Remove(false, id);  // the phone keeps it to itself
  auto& entry = entries[id];
  auto notification = entry.notification;
  if (notification.repeatAfter > 0) {
    // Counted from the planned time, not from now, so delays do not add up: due at 12:00 with 3600
    // seconds, the next is at 13:00 even if this one came late. Await needs the new time. The
    // entry stays undelivered, so StatusOf still says Scheduled.
    entry.notification.fireTime = notification.fireTime + TimeSpan::FromSeconds(notification.repeatAfter);
    Await(id);
  } else {
    entry.isDelivered = true;
  }
  ShowBanner(id);
  if (onReceived) onReceived({id, notification.intentData});
}

void NotificationCenter::ShowBanner(int id) {
  // One banner at a time: a new one replaces the last.
  Destroy(banner);
  banner = Copy(Assets::Load<SceneObject>("StandIns/Notification"), nullptr);
  Scenes::KeepOnOverlay(banner);
  banner->Child("Card/Title")->Get<RichText>()->text = Of(id).title;
  banner->Child("Card/Body")->Get<RichText>()->text = Of(id).text;
  banner->Child("Card")->Get<Button>()->click.Add(banner, [this, id] {
    Destroy(std::exchange(banner, nullptr));
    OpenGameBy(id);
  });
  // Captures this very banner, not the member, which may by then hold a later one.
  Later(banner, BannerSeconds, [shown = banner] { Destroy(shown); });
}

bool NotificationCenter::OpenGameBy(int id) {
  auto entry = Entries().Find(id);
  if (!entry) return false;
  // Copied before the removal below, which may take the entry away.
  lastIntent = Intent{id, entry->notification.intentData};
  // Remove(true, id) finds only delivered entries, so the flag must be set first.
  entry->isDelivered = true, entry->delivery.Stop();
  if (entry->notification.autoCancel) Remove(true, id);
  if (!onReceived) return true;  // the game only starts
  // The phone's list lay over the game.
  App::SetFocus(false);
  // Focus lost and regained lets the game react as on a return from the phone's list; the intent
  // is already waiting.
  App::SetFocus(true);
  return true;
}
