#include "game/ui/framework/AnimatedViews.hpp"
#include "tests/support/Test.hpp"

using namespace PellucorGames::WexmoorCore;

namespace {

class LampModel : public BaseModel {
 public:
  void Initialize() override { Set("Light", 1); }
};

TEST(BaseModel, TellsOnlyWhileItIsBound) {
  auto model = MakeModel<LampModel>();
  std::string told;
  auto tell = [&told](bool init, const Value& value) { told += (init ? "!" : "") + value.ToText() + " "; };
  model->Subscribe("Light", NoOwner, tell);
  model->Set("Light", 2);
  model->Set("Light", 3);
  EXPECT_EQ(told, "");
  model->Bind();
  model->Bind();
  EXPECT_EQ(std::exchange(told, ""), "!3 ");
  model->Set("Light", 3);
  model->Set("Light", 4);
  EXPECT_EQ(std::exchange(told, ""), "4 ");
  model->Subscribe("Light", NoOwner, tell);
  EXPECT_EQ(std::exchange(told, ""), "!4 ");
  model->Set("Light", 5);
  EXPECT_EQ(std::exchange(told, ""), "5 5 ");
  model->Unsubscribe("Light", NoOwner, tell);
  model->Set("Light", 6);
  EXPECT_EQ(std::exchange(told, ""), "6 ");
  model->Unbind();
  model->Set("Light", 7);
  EXPECT_EQ(told, "");
  EXPECT_THROW(model->Get<std::string>("Light"), FailedCast);
  EXPECT_THROW(model->Get("Sound"), MissingKey);
  ExpectLog("Cannot subscribe, Sound does not exist.");
  model->Subscribe("Sound", NoOwner, tell);
  ExpectLog("Callback cannot be null.");
  model->Subscribe("Light", NoOwner, std::function<void(bool, const Value&)>());
}

TEST(BaseModel, WhoComesAfterAWriterHearsTheNewValue) {
  auto model = MakeModel<LampModel>();
  model->Bind();
  model->Subscribe("Light", NoOwner, [&](bool, const Value& value) {
    if (value.Get<int>() > 5) model->Set("Light", 5);
  });
  int shown = 0;
  model->Subscribe("Light", NoOwner, [&](bool, const Value& value) { shown = value.Get<int>(); });
  model->Set("Light", 9);
  EXPECT_EQ(model->Get<int>("Light"), 5);
  EXPECT_EQ(shown, 5);
}

// A view of any kind that keeps what it did.
template <class V>
Ref<V> Make(Ref<SceneObject>& content) {
  auto object = NewObject("View", nullptr);
  object->SetActive(false);
  content = NewObject("Root", object);
  auto view = object->Add<V>();
  view->ContentRoot = content;
  object->SetActive(true);
  return view;
}
void Watch(View& view, std::string& told) {
  view.OnOpenBegin.Add(NoOwner, [&] { told += "opening "; });
  view.OnOpenEnd.Add(NoOwner, [&] { told += "open "; });
  view.OnCloseBegin.Add(NoOwner, [&] { told += "closing "; });
  view.OnCloseEnd.Add(NoOwner, [&] { told += "closed "; });
}

TEST(Views, EmptyOnesOpenAtOnce) {
  Ref<SceneObject> content;
  std::string told;
  auto view = Make<StandaloneEmptyView>(content);
  Watch(*view, told);
  view->Close();
  EXPECT_EQ(std::exchange(told, ""), "closing closed ");
  EXPECT_FALSE(content->IsActive());
  view->Open();
  EXPECT_EQ(std::exchange(told, ""), "opening open ");
  EXPECT_TRUE(view->IsOpen && view->IsBound() && content->IsActive());
}

TEST(Views, ScaledOnesFollowRealTime) {
  Ref<SceneObject> content;
  std::string told;
  auto view = Make<StandaloneScaledView>(content);
  Watch(*view, told);
  Time::scale = 0;
  view->Open();
  Engine::Run(0.3f);
  EXPECT_NEAR(content->localScale.x, 0.6f, 0.07f);
  view->resetBeforeOpenCall = false;
  view->Close();
  Engine::Run(0.2f);
  EXPECT_TRUE(view->IsClosing);
  view->Open();
  Engine::Run(0.6f);
  EXPECT_EQ(content->localScale.x, 1);
  EXPECT_EQ(told, "opening closing opening open ");
  view->SetClose(0.25f);
  EXPECT_EQ(content->localScale.x, 0.75f);
}

TEST(Views, ReopeningNeverEndsSmall) {
  Ref<SceneObject> content;
  auto view = Make<StandaloneScaledView>(content);
  view->Open();
  Engine::Run(0.48f);
  view->Open();
  Engine::Run(1);
  EXPECT_EQ(content->localScale.x, 1);
  EXPECT_TRUE(view->IsOpen);
}

TEST(Views, AHiddenOneLeavesNoLock) {
  Ref<SceneObject> content;
  auto view = Make<StandaloneScaledView>(content);
  view->foregroundBlocker = NewObject("Lock", view->object);
  view->foregroundBlocker->SetActive(false);
  view->Open();
  EXPECT_TRUE(view->foregroundBlocker->IsActive());
  view->object->SetActive(false);
  EXPECT_FALSE(view->foregroundBlocker->IsActive());
  view->Open();  // hidden: open at once
  EXPECT_TRUE(view->IsOpen);
  EXPECT_FALSE(view->foregroundBlocker->IsActive());
  // Likewise below something hidden.
  auto above = NewObject("Above", nullptr);
  view->object->SetActive(true);
  view->object->SetParent(above);
  above->SetActive(false);
  view->Close();
  EXPECT_FALSE(view->IsOpen || view->IsClosing);
}

TEST(Views, WithoutAnAnimatorOpeningStillEnds) {
  Ref<SceneObject> content;
  std::string told;
  auto view = Make<StandaloneAnimatedView>(content);
  Watch(*view, told);
  ExpectLog("the view has no animator");
  view->Open();
  view->Close();
  EXPECT_EQ(told, "opening open closing closed ");
}

}  // namespace
