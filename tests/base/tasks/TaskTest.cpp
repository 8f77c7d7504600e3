/*
 * Pins the order in which a task controller runs its tasks, and what it stores of them. The
 * controller calls a handler with itself, the task and a finish flag; the handler may add, nest or
 * remove tasks while the update goes on. Several tests note a letter for each call, so that a
 * string such as "debc" shows the whole order. The rest cover the round trip through a stream, the
 * splitting of a task's frames into segments, and options that are stored by class name.
 */
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/port/TarvexException.h"
#include "base/tasks/TaskController.h"

#include <gtest/gtest.h>

using namespace tarvex;

namespace {

constexpr Id ID_WALK{1, u"ID_WALK", u"test.Walker"}, ID_WAIT{2, u"ID_WAIT", u"test.Walker"};

/// Ends each task in the run whose number is its first argument, and notes what ran.
struct Script {
    std::string runs;
    // The handler holds a pointer to this Script, so a Script has to stay where it was made.
    TaskController controller{[this](TaskController&, Task& task, bool& finish) {
        runs += static_cast<char>('a' + task[1]);
        // A new task has Frame -1 and its first run sees 0, so a last frame of 0 ends it at once
        // and 1 takes two updates.
        finish = task.Frame >= task[0];
        return true;
    }};

    Ref<Task> Add(int name, int lastFrame = 0) {
        // The order turns round here: the last frame becomes argument 0 and the name argument 1,
        // as the handler expects them.
        return controller.Add(Make<Task>(ID_WALK, std::vector<XInt>{lastFrame, name}));
    }
    std::string Update() {
        runs.clear();
        controller.Update();
        return runs;
    }
};

TEST(TaskController, RunsOneTaskAfterTheOther) {
    Script script;
    EXPECT_EQ(script.Update(), "");
    script.Add(0);
    script.Add(1, 1);
    script.Add(2);
    EXPECT_EQ(script.controller.GetTotal(), 3);
    // Task a ends in its first run, so b starts in the same update. b still needs frame 1, which
    // holds up c.
    EXPECT_EQ(script.Update(), "ab");
    EXPECT_EQ(script.controller.First()->Frame, 0);
    // From here on new tasks go in front of the chain, in the order in which they are added: d, e,
    // then b and c.
    script.controller.BeginInsert();
    script.Add(3);
    script.Add(4);
    EXPECT_EQ(script.Update(), "debc");
    EXPECT_TRUE(script.controller.Empty());
}

TEST(TaskController, AHandlersTasksFollowItsOwn) {
    std::string runs;
    TaskController controller([&](TaskController& self, Task& task, bool& finish) {
        runs += static_cast<char>('a' + task[0]);
        if (task[0] == 0) {
            // Both tasks land between the running one and task 3, which was already waiting, and
            // keep their own order.
            self.Add(Make<Task>(ID_WALK, std::vector<XInt>{1}));
            self.Add(Make<Task>(ID_WALK, std::vector<XInt>{2}));
        }
        finish = true;
        return true;
    });
    controller.Add(Make<Task>(ID_WALK, std::vector<XInt>{0}));
    controller.Add(Make<Task>(ID_WALK, std::vector<XInt>{3}));
    controller.Update();
    EXPECT_EQ(runs, "abcd");
}

TEST(TaskController, ChildrenRunBeforeTheirParent) {
    Script script;
    const Ref<Task> parent = script.Add(0, 1);
    // What is added up to EndChilds hangs below the task that was added last, here the parent.
    script.controller.BeginChilds();
    const Ref<Task> child = script.Add(1, 1);
    script.Add(2);
    script.controller.EndChilds();
    script.Add(3);
    // Children form a chain of their own: b isn't finished, so c waits. The parent runs after them
    // but isn't finished either, so d waits too.
    EXPECT_EQ(script.Update(), "ba");
    EXPECT_EQ(script.controller.Search(1), parent);
    // The search goes into children as well: two tasks in the chain and two below the parent.
    EXPECT_EQ(script.controller.SearchAll(1).size(), 4u);
    // Removing the parent spares its children. b and c still run to their end, and d comes after
    // them.
    script.controller.Remove(*parent);
    EXPECT_EQ(script.Update(), "bcd");
    EXPECT_TRUE(script.controller.Empty());

    // With an empty chain there is no task to hang children on, so the controller puts in one of
    // its own, which counts in the total. It goes with its last child and doesn't reach the
    // handler, or the result would be longer than "e".
    script.controller.BeginChilds();
    EXPECT_EQ(script.controller.GetTotal(), 1);
    script.Add(4);
    script.controller.EndChilds();
    EXPECT_EQ(script.Update(), "e");
    EXPECT_TRUE(script.controller.Empty());
}

TEST(TaskController, NewChildrenMoveInTheSameFrame) {
    std::string runs;
    TaskController controller([&](TaskController& self, Task& task, bool& finish) {
        runs += task.Id == ID_WALK ? 'p' : 'c';
        if (task.Id == ID_WALK && task.Count == 0) {
            self.BeginChilds();
            self.Add(Make<Task>(ID_WAIT));
            self.EndChilds();
        }
        finish = task.Count > 0;
        return true;
    });
    controller.Add(Make<Task>(ID_WALK));
    controller.Update();
    // The parent adds its child in its first run; the child then runs, and the parent once more,
    // within one update. By then the parent's Count is above 0, so it finishes, while the child
    // has had its first run and stays.
    EXPECT_EQ(runs, "pcp");
    controller.Update();
    // The child outlives its parent and finishes in its second run.
    EXPECT_EQ(runs, "pcpc");
    EXPECT_TRUE(controller.Empty());
}

TEST(TaskController, ChildrenOfATaskThatRemovesItselfMoveInTheSameFrame) {
    int childRuns = 0;
    TaskController controller([&](TaskController& self, Task& task, bool&) {
        if (task.Id == ID_WAIT) {
            ++childRuns;
        } else if (task.Id == ID_WALK) {
            self.BeginChilds();
            self.Add(Make<Task>(ID_WAIT));
            self.EndChilds();
            // The task goes by this call, not by the finish flag. The child that it has just been
            // given must still get its run in this update.
            self.Remove(task);
        }
        return true;
    });
    controller.Add(Make<Task>(ID_WALK));
    controller.Update();
    EXPECT_EQ(childRuns, 1);
}

TEST(TaskController, AnErrorLeavesTheTaskInPlace) {
    TaskController controller([](TaskController&, Task&, bool&) -> bool { throw Exception(u"stuck"); });
    controller.Add(Make<Task>(ID_WALK));
    EXPECT_THROW(controller.Update(), Exception);
    // The frame had already moved from -1 to 0 when the handler threw, and the task isn't taken
    // off the chain.
    EXPECT_EQ(controller.First()->Frame, 0);
    // New tasks go to the end again, not behind the one that failed.
    controller.First()->Next = Make<Task>(ID_WAIT);
    controller.Add(Make<Task>(ID_WALK));
    EXPECT_EQ(controller.First()->Next->Id, ID_WAIT);
    // Shows the part of the class name after its last dot, and -1 as the frame of tasks that
    // haven't run.
    EXPECT_EQ(controller.ToString(),
              u"[0] [Walker.ID_WALK(1),Frame=0] \n[1] [Walker.ID_WAIT(2),Frame=-1] \n[2] "
              u"[Walker.ID_WALK(1),Frame=-1] ");
}

TEST(TaskController, IsStoredWithChainAndChildren) {
    Script script;
    const Ref<Task> first = script.Add(0, 3);
    script.controller.BeginChilds();
    script.Add(1, 5);
    script.controller.EndChilds();
    // A walk that called itself for each link would go 20000 calls deep here.
    for (int i = 0; i < 20000; i++)
        script.Add(2);
    first->Paint.emplace().Seb = 7;
    script.Update();
    first->Paint->Args = {1, 2};
    first->L = {1LL << 40};
    // A null text has to come back as null, not as an empty text.
    first->S = {u"いらっしゃい", nullptr};
    OutputStream stored;
    script.controller.Serialize(stored);

    TaskController loaded;
    InputStream stream(stored.View());
    loaded.Deserialize(stream);
    EXPECT_EQ(stream.Available(), 0);
    // The first task and the 20000 behind it; the child isn't in this total.
    EXPECT_EQ(loaded.GetTotal(), 20001);
    EXPECT_EQ(loaded.First()->S, first->S);
    EXPECT_EQ(loaded.First()->Paint->Args, first->Paint->Args);
    OutputStream again;
    // Storing the loaded chain again and comparing the bytes covers the stored fields that aren't
    // looked at one by one.
    loaded.Serialize(again);
    EXPECT_TRUE(std::ranges::equal(again.View(), stored.View()));

    // Wherever the data stops, even one byte early, loading has to throw and not settle for a
    // shorter chain.
    for (const std::size_t length :
         {std::size_t{5}, std::size_t{60}, stored.View().size() / 2, stored.View().size() - 1}) {
        InputStream cut(stored.View().first(length));
        EXPECT_THROW(TaskController().Deserialize(cut), port::IOException) << length;
    }
}

TEST(Task, StoresWhatItPaintsWithoutMarks) {
    Task::PaintInfo paint;
    paint.Pos = PointF(1, 2, 3);
    OutputStream stored;
    paint.Serialize(stored);
    // 33 bytes, 12 of them for the three coordinates of Pos.
    EXPECT_EQ(stored.Size(), 3 * 4 + 4 * 4 + 4 + 1);
}

TEST(TaskFrameChecker, SplitsARunIntoSegments) {
    Task task;
    task.Frame = 12;
    task.FrameChecker.Init(task);
    // Frame 12 is past a segment of 10 frames, which leaves 2 for the next check. 2 lies within a
    // segment of 5, so that one holds, and the checker's own value is the 2.
    EXPECT_FALSE(task.FrameChecker.Check(10));
    EXPECT_TRUE(task.FrameChecker.Check(5));
    EXPECT_EQ(task.FrameChecker, 2);
    EXPECT_FALSE(task.FrameChecker.IsFinished());
    EXPECT_FALSE(task.FrameChecker.End(0));
    task.Frame = 15;
    task.FrameChecker.Init(task);
    // Frame 15 reaches the end at 15. From then on the run counts as finished, though the check
    // after it still holds.
    EXPECT_TRUE(task.FrameChecker.End(15));
    EXPECT_TRUE(task.FrameChecker.Check(0));
    EXPECT_TRUE(task.FrameChecker.IsFinished());
}

TEST(TaskController, GoesOnWithTheChainThatItHasRead) {
    Script script;
    script.controller.Add(Make<Task>(ID_WALK, std::vector<XInt>{0, 0}));
    OutputStream out;
    script.controller.Serialize(out);
    InputStream in(out.View());
    script.controller.Deserialize(in);
    // Add has to find the end of the chain that was read, so the loaded task runs first and the
    // new one follows it.
    script.controller.Add(Make<Task>(ID_WAIT, std::vector<XInt>{0, 1}));
    script.controller.Update();
    EXPECT_EQ(script.runs, "ab");
}

TEST(TaskFrameChecker, FollowsAFrameThatIsSetBack) {
    Task task;
    task.Frame = 10;
    task.FrameChecker.Init(task);
    task.FrameChecker.Check(10);
    EXPECT_TRUE(task.FrameChecker.IsFinished());
    // Init isn't called again, so the checker has to look at the task's frame itself and not at a
    // copy.
    task.Frame = 0;
    EXPECT_FALSE(task.FrameChecker.IsFinished());
    EXPECT_TRUE(task.FrameChecker.Check(1));  // the run itself goes on
}

struct Errand : StoredTaskOption {
    int shelf = 0;
    // This name is stored with the option and looked up in Classes() on reading, so it must equal
    // the name used for registering.
    Text ClassName() const override { return u"test.Errand"; }
    void Serialize(OutputStream& stream) const override { stream.WriteNumber(shelf); }
    void Deserialize(InputStream& stream) override { shelf = stream.ReadNumber<int>(); }
};

TEST(Task, KeepsOnlyAnOptionThatCanBeSaved) {
    const auto errand = Make<Errand>();
    errand->shelf = 7;
    Task task(ID_WALK, {}, {}, {}, {}, errand);
    task.Next = Make<Task>(ID_WAIT);
    // A plain TaskOption can't be stored. Saving passes over it without an error, and the task
    // comes back without an option.
    task.Next->Opt = Make<TaskOption>();
    OutputStream saved;
    task.Serialize(saved);

    Task read;
    // Two streams over the same bytes: the first read stops at the class name, which isn't
    // registered until after it.
    InputStream unknown(saved.View()), known(saved.View());
    EXPECT_THROW(read.Deserialize(unknown), IllegalFileException);
    StoredTaskOption::Classes().Add(port::ClassInfo<StoredTaskOption>::Of<Errand>(u"test.Errand"));
    read.Deserialize(known);
    EXPECT_EQ(As<Errand>(read.Opt)->shelf, 7);
    EXPECT_FALSE(read.Next->Opt);
    EXPECT_EQ(known.Available(), 0);
}

}  // namespace
