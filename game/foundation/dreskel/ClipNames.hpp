/*
 * Names the game's sound clips as constants, so that callers share one spelling of each and a
 * mistyped name fails to compile.
 */
#pragma once

namespace Core {

namespace ClipNames {
constexpr const char *Bg1 = "Bg1", *Click = "Click", *Failure = "Failure", *Success = "Success",
                     *WinPanelClap = "WinPanelClap", *Pop = "Pop", *BuildingNewArea = "BuildingNewArea",
                     *BuildingAreaCompleted = "BuildingAreaCompleted", *BuildingTaskDone = "BuildingTaskDone",
                     *BuildingTokenAdd = "BuildingTokenAdd", *BuildingTokenAppear = "BuildingTokenAppear",
                     *GiftOpens = "GiftOpens", *HintAppears = "HintAppears", *LevelFailed = "LevelFailed",
                     *Tada = "Tada", *WheelTick = "WheelTick";
}

}  // namespace Core
