/*
 * Defines a person's tasks as a number with a row of plain values, and the table that leads from
 * the number to a handler. An Add method fixes the order of the values and passes them to Queue;
 * later the RunTask of the owner finds the member function in its TaskHandlers and calls it with
 * the task. Number, Add method, count in IsSound and table row therefore belong together and have
 * to be changed together.
 */
#pragma once

#include "framework/route/MapTaskController.h"
#include "game/Prelude.h"

#include <array>
#include <initializer_list>

namespace game {

/// The task list of a person. Tasks are saved by their numbers; (xi, yi) is the cell of the building
/// concerned. A task is a line in the `RunTask` of the class that does it, and IsSound knows its values.
class HumanTask : public MapTaskController {
  public:
    // Anybody's, and a customer's
    static constexpr int ID_STATE = 0, ID_FUKIDASHI = 1, ID_IDLE = 4, ID_MOVE_TO_GOAL_POS = 5,
                         ID_MOVE_TO_CHIP = 6, ID_RETURN = 8, ID_MOVE_ENTRANCE_IN = 9,
                         ID_MOVE_ENTRANCE_OUT = 10, ID_BUY_ITEM = 11, ID_BUILDING_LINE_PRI = 12,
                         ID_BUILDING_LINE = 13, ID_MOVE_IMPOSSIBLE_GROUND = 14, ID_BUILDING_USE_TERMINAL = 15,
                         ID_BUILDING_USE = 16, ID_PAYMENT = 17, ID_COUNTER_BUY = 18,
                         ID_MOVE_IMPOSSIBLE_PAYMENT = 19, ID_OPEN_UMBRELLA = 20, ID_CLOSE_UMBRELLA = 21,
                         ID_EAT = 22, ID_TOILET = 23, ID_MOVE_TOILET_IN = 24, ID_MOVE_TOILET_OUT = 25,
                         ID_WALKPASS = 26, ID_RIVAL_MOVE_ENTRANCE_IN = 27, ID_RIVAL_MOVE_ENTRANCE_OUT = 28,
                         ID_INVISIBLE = 29, ID_FLAG_MOVE_ON = 30;
    // A clerk's
    static constexpr int ID_CASHIER = 50, ID_STOCK = 51, ID_CLEAN = 52, ID_MOVE_IN_REGISTER = 53,
                         ID_BREAK = 54, ID_MOVE_BREAK_IN = 55, ID_MOVE_BREAK_OUT = 56, ID_SLACK_OFF = 57,
                         ID_SERVICE = 58, ID_MOVE_IMPOSSIBLE_CLERK = 59, ID_HATAKI = 60, ID_CHECk = 61,
                         ID_ORGANIZE = 62, ID_SHELFSEE = 63, ID_END_DISMISS = 64;
    // The truck's
    static constexpr int ID_DELIVERY = 70;
    // One past the greatest number, now 71. It sizes the handler tables and the counts in IsSound,
    // so a new number above ID_DELIVERY has to move it. Gaps such as 31 to 49 cost only empty
    // entries.
    static constexpr int ID_END = ID_DELIVERY + 1;

    using MapTaskController::MapTaskController;

    /// The number of the task that runs; -1 without one.
    int Current() const noexcept;

    // The values are kept in the order given, and handlers read them by position as task[0],
    // task[1] and so on.
    void Queue(int id, std::vector<XInt> items = {});

    // The handler also resets the animation and frame counters of the person.
    void AddState(int state) { Queue(ID_STATE, {state}); }
    using MapTaskController::AddFukidashi;
    // Unlike the other Add methods it returns the task, as the base method that it overrides does.
    // IsSound refuses an id that has no row in Data::fukidashiData.
    Ref<Task> AddFukidashi(int id, int length, int delay = 0) override;
    // Done once the task's frame count reaches `frames`.
    void AddIdle(int frames) { Queue(ID_IDLE, {frames}); }
    // Values are plain numbers, so `force` is stored as 1 or 0.
    void AddMoveToGoalPos(int xi, int yi, bool force) { Queue(ID_MOVE_TO_GOAL_POS, {xi, yi, force ? 1 : 0}); }
    // A negative modelId is done without a move; one past the end of Data::chipModel is refused by
    // IsSound.
    void AddMoveToChip(int modelId, bool force) { Queue(ID_MOVE_TO_CHIP, {modelId, force ? 1 : 0}); }
    // Needs no values: the handler decides by whether the person is in the store when the task
    // runs.
    void AddReturn() { Queue(ID_RETURN); }
    void AddMoveEntranceIn(int xi, int yi) { Queue(ID_MOVE_ENTRANCE_IN, {xi, yi}); }
    // RouteToExit queues the same number directly through Queue, with the cell of the entrance in
    // the same order.
    void AddMoveEntranceOut(int xi, int yi) { Queue(ID_MOVE_ENTRANCE_OUT, {xi, yi}); }
    void AddBuyItem(int xi, int yi, int itemId) { Queue(ID_BUY_ITEM, {xi, yi, itemId}); }
    void AddBuildingLinePri(int xi, int yi) { Queue(ID_BUILDING_LINE_PRI, {xi, yi}); }
    void AddBuildingLine(int xi, int yi) { Queue(ID_BUILDING_LINE, {xi, yi}); }
    // The cell is where the person stood when queued; the handler takes the present place anew.
    void AddMoveImpossibleGround(int xi, int yi) { Queue(ID_MOVE_IMPOSSIBLE_GROUND, {xi, yi}); }
    void AddBuildingUseTerminal(int xi, int yi) { Queue(ID_BUILDING_USE_TERMINAL, {xi, yi}); }
    void AddBuildingUse(int xi, int yi) { Queue(ID_BUILDING_USE, {xi, yi}); }
    void AddPayment(int xi, int yi) { Queue(ID_PAYMENT, {xi, yi}); }
    // Has its own flag, FLAG_MOVE_IMPOSSIBLE_PAYMENT, which WalkOut clears together with the one
    // for the ground.
    void AddMoveImpossiblePayment(int xi, int yi) { Queue(ID_MOVE_IMPOSSIBLE_PAYMENT, {xi, yi}); }
    void AddOpenUmbrella() { Queue(ID_OPEN_UMBRELLA); }
    void AddCloseUmbrella() { Queue(ID_CLOSE_UMBRELLA); }
    void AddEat(int xi, int yi) { Queue(ID_EAT, {xi, yi}); }
    void AddToilet() { Queue(ID_TOILET); }
    void AddMoveToiletIn(int xi, int yi) { Queue(ID_MOVE_TOILET_IN, {xi, yi}); }
    void AddMoveToiletOut(int xi, int yi) { Queue(ID_MOVE_TOILET_OUT, {xi, yi}); }
    void AddWalkPass() { Queue(ID_WALKPASS); }
    // RivalClerk answers this by marking itself as inside the rival's store.
    void AddRivalMoveEntranceIn(int xi, int yi) { Queue(ID_RIVAL_MOVE_ENTRANCE_IN, {xi, yi}); }
    void AddRivalMoveEntranceOut(int xi, int yi) { Queue(ID_RIVAL_MOVE_ENTRANCE_OUT, {xi, yi}); }
    void AddInvisible() { Queue(ID_INVISIBLE); }
    // Task_FlagMoveOn casts the number back to a MoveFlag, so `bits` has to be a value of that
    // type.
    void AddFlagMoveOn(int bits) { Queue(ID_FLAG_MOVE_ON, {bits}); }

    // Without values, since the one who serves works with its own step and motion counters.
    void AddCashier() { Queue(ID_CASHIER); }
    void AddStock() { Queue(ID_STOCK); }
    void AddClean() { Queue(ID_CLEAN); }
    void AddMoveInRegister() { Queue(ID_MOVE_IN_REGISTER); }
    void AddBreak() { Queue(ID_BREAK); }
    void AddMoveBreakIn(int xi, int yi) { Queue(ID_MOVE_BREAK_IN, {xi, yi}); }
    void AddMoveBreakOut(int xi, int yi) { Queue(ID_MOVE_BREAK_OUT, {xi, yi}); }
    void AddSlackoff() { Queue(ID_SLACK_OFF); }
    void AddService() { Queue(ID_SERVICE); }
    void AddMoveImpossibleClerk(int xi, int yi) { Queue(ID_MOVE_IMPOSSIBLE_CLERK, {xi, yi}); }
    void AddHataki() { Queue(ID_HATAKI); }
    void AddCheck() { Queue(ID_CHECk); }
    void AddOrganize() { Queue(ID_ORGANIZE); }
    void AddShelfSee() { Queue(ID_SHELFSEE); }
    void AddEndDismiss() { Queue(ID_END_DISMISS); }

    /// In pixels.
    void AddDelivery(int startX, int startY, int endX, int endY) {
        // The order matters to the truck: it brakes from the first pair to its stop and drives off
        // from there to the second pair.
        Queue(ID_DELIVERY, {startX, startY, endX, endY});
    }

    using MapTaskController::AddDir;
    /// Mirrored when the building is.
    void AddDir(int dir, const TfBuilding& building);

  protected:
    // Numbers from 0 to ID_END - 1 are judged here, others by the base class.
    bool IsSound(const Task& task) const override;
};

/// The handlers of a class by the numbers of their tasks.
template <class Owner>
class TaskHandlers {
  public:
    using Handler = bool (Owner::*)(Task&);
    struct Row {
        int id;
        Handler handler;
    };
    // Runs at compile time, so a row whose id lies outside the table is an error there and not a
    // stray write at run time. Of two rows with the same id the later one wins.
    consteval TaskHandlers(std::initializer_list<Row> rows) {
        for (const Row& row : rows)
            handlers_[row.id] = row.handler;
    }

    /// Null for a task that is none of its own.
    Handler operator[](int id) const noexcept { return handlers_[id]; }

  private:
    // The braces set each entry to null, which is how a RunTask sees that a task is not its own.
    // Indexing is unchecked: the id has to be from 0 to ID_END - 1.
    std::array<Handler, HumanTask::ID_END> handlers_{};
};

}  // namespace game
