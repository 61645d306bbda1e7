/*
 * Plays changes on nodes over time: moves, fades, calls and their combinations. An Action is a
 * description that can be shared; start() makes an ActionRun from it, which holds the progress of
 * one playing. Node::run stores such a run with the node, and StageAccess::advanceActions hands it
 * the time of each frame. A run that ends answers the time it did not use, which sequences and
 * repeats pass on within the same frame. Runs also tell which properties they write, so that an
 * older one holds back where a newer one is at work.
 */
#include "engine/stage/actions.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "core/log.h"
#include "engine/stage/stage_parts.h"

namespace {

// What an action changes on its node. When two change the same, only the newer one writes.
using Writes = unsigned;
// One bit for each property, so that sets of them can be joined with | and tested with &.
constexpr Writes nothing = 0, position = 1, scale = 2, rotation = 4, opacity = 8;

// Progress may go beyond 1, as with ease::backOut; the result then lies past the goal.
Vec2 between(Vec2 from, Vec2 to, double progress)
{
    return {std::lerp(from.x, to.x, progress), std::lerp(from.y, to.y, progress)};
}

}

class ActionRun {
public:
    // The node that is acted on, and how things stand with it in this frame.
    struct Context {
        Node& node;
        // A reference, so that a stop made by a call within advance() is seen at once by halted().
        const bool& stopped;
        Writes blocked = nothing; // written by newer actions

        bool halted() const { return stopped || !node.onStage(); }
    };

    virtual ~ActionRun() = default;
    // Answers the time left over when it has ended, none while it goes on.
    virtual std::optional<double> advance(const Context& context, double step) = 0;
    virtual Writes writes() const { return nothing; }
};

using RunPtr = std::unique_ptr<ActionRun>;

// Holds no progress, so one action can be started many times and on several nodes.
class Action {
public:
    virtual ~Action() = default;
    virtual RunPtr start() const = 0;
    virtual ActionPtr eased(Ease) const { return nullptr; } // none: nothing in it can be eased
};

namespace {

ActionPtr easedOrSame(Ease ease, const ActionPtr& action)
{
    const ActionPtr changed = action->eased(ease);
    return changed ? changed : action;
}

std::vector<ActionPtr> allEased(Ease ease, std::vector<ActionPtr> parts)
{
    // The vector is the caller's copy, so the action that is being eased keeps its own parts.
    for (ActionPtr& part : parts)
        part = easedOrSame(ease, part);
    return parts;
}

// --- changes over time

using Change = std::function<void(Node&, double progress)>;
using Begin = std::function<Change(Node&)>; // looks at how the node stands when its time has come

struct Tween : Action {
    Tween(double length, Writes writing, Begin beginning, Ease easing = nullptr)
        : seconds(std::max(length, 0.0))
        , writes(writing)
        , begin(std::move(beginning))
        , ease(easing)
    {
    }
    RunPtr start() const override;
    ActionPtr eased(Ease easing) const override
    {
        // The new easing takes the place of the old one; the two are not combined.
        return std::make_shared<Tween>(seconds, writes, begin, easing);
    }

    double seconds;
    Writes writes;
    Begin begin;
    Ease ease;
};

class TweenRun : public ActionRun {
public:
    explicit TweenRun(const Tween& described)
        : tween(described)
    {
    }

    std::optional<double> advance(const Context& context, double step) override
    {
        passed += step;
        // The part of the step past the end is handed on: with a length of 0.5 and 0.48 passed, a
        // step of 0.05 ends the tween and leaves 0.03.
        const double over = passed - tween.seconds;
        // Summed steps carry rounding errors, so a total just short of the length counts as the
        // end. A length of 0 is done at its first advance, which also avoids dividing by it.
        const bool done = over >= -timeTolerance;
        // While blocked, time runs on without writing. A tween blocked from its start calls begin
        // only at its first free frame, and then goes out from how the node stands at that moment.
        if (!(context.blocked & tween.writes))
            errors::guard("action", [&] { show(context.node, done ? 1 : passed / tween.seconds); });
        return done ? std::optional(std::max(over, 0.0)) : std::nullopt;
    }

    Writes writes() const override { return tween.writes; }

private:
    void show(Node& node, double progress)
    {
        if (!change)
            change = tween.begin(node);
        // The easing is left out at the end, so that the last value is exactly the goal even if
        // the curve does not quite reach 1.
        change(node, tween.ease && progress < 1 ? tween.ease(progress) : progress);
    }

    // A copy, so the run does not need its description to stay alive.
    const Tween tween;
    Change change;
    double passed = 0;
};

RunPtr Tween::start() const
{
    return std::make_unique<TweenRun>(*this);
}

ActionPtr moving(double seconds, std::function<Vec2(Vec2)> goal)
{
    return std::make_shared<Tween>(seconds, position, [goal](const Node& node) -> Change {
        // Start and goal are fixed once, and each frame is worked out from them, so errors do not
        // add up over the frames.
        return [from = node.position(), to = goal(node.position())](
                   Node& moved, double progress) { moved.setPosition(between(from, to, progress)); };
    });
}

ActionPtr fading(double seconds, std::optional<int> start, int to)
{
    return std::make_shared<Tween>(seconds, opacity, [start, to](const Node& node) -> Change {
        // Without a start the fade sets out from the opacity the node has when the tween begins.
        return [from = start.value_or(node.opacity()), to](Node& faded, double progress) {
            // Rounded to the nearest: halfway from 255 to 0 is 127.5, which becomes 128.
            faded.setOpacity(int(std::lround(std::lerp(from, to, progress))));
        };
    });
}

// --- what happens in a moment

using Deed = std::function<void(const ActionRun::Context&)>;

class MomentRun : public ActionRun {
public:
    explicit MomentRun(Deed what)
        : deed(std::move(what))
    {
    }
    std::optional<double> advance(const Context& context, double step) override
    {
        errors::guard("action", [&] { deed(context); });
        // A moment uses no time, so what follows it gets the whole step in the same frame.
        return step;
    }

private:
    const Deed deed;
};

struct Moment : Action {
    explicit Moment(Deed what)
        : deed(std::move(what))
    {
    }
    RunPtr start() const override { return std::make_unique<MomentRun>(deed); }
    Deed deed;
};

// --- several actions as one

class SequenceRun : public ActionRun {
public:
    explicit SequenceRun(std::vector<ActionPtr> all)
        : parts(std::move(all))
    {
        // The first part is started here and not at the first advance, so that writes() already
        // answers for it.
        startNext();
    }

    std::optional<double> advance(const Context& context, double step) override
    {
        while (current) {
            // With a delay of 0.1 before a move, a first step of 0.15 ends the delay with 0.05
            // left, and the move gets that 0.05 in the same frame.
            const std::optional<double> left = current->advance(context, step);
            if (!left)
                return {};
            // Comes before the halted check: a sequence whose node left the stage would otherwise
            // play the ended part again when it goes on.
            startNext();
            step = *left;
            // The part may have made a call that stopped this action or took the node off the
            // stage, so the next part must not act now.
            if (context.halted())
                return {};
        }
        return step;
    }

    // Speaks for the current part only; a move further on does not hold back older actions until
    // its turn comes.
    Writes writes() const override { return current ? current->writes() : nothing; }

private:
    // After the last part current is null, which is how advance() knows the end. An empty sequence
    // ends at once and hands back the full step.
    void startNext() { current = next < parts.size() ? parts[next++]->start() : nullptr; }

    const std::vector<ActionPtr> parts;
    std::size_t next = 0;
    RunPtr current;
};

struct Sequence : Action {
    explicit Sequence(std::vector<ActionPtr> all)
        : parts(std::move(all))
    {
    }
    RunPtr start() const override { return std::make_unique<SequenceRun>(parts); }
    ActionPtr eased(Ease ease) const override { return std::make_shared<Sequence>(allEased(ease, parts)); }
    std::vector<ActionPtr> parts;
};

class ParallelRun : public ActionRun {
public:
    explicit ParallelRun(const std::vector<ActionPtr>& parts)
    {
        for (const ActionPtr& part : parts)
            runs.push_back(part->start());
    }

    // What is left over is what the longest part has left.
    std::optional<double> advance(const Context& context, double step) override
    {
        // If two parts end in one frame with 0.03 and 0.01 left, the answer is 0.01. Without any
        // parts it is the whole step.
        double least = step;
        for (std::size_t i = 0; i < runs.size(); ++i) {
            if (!runs[i])
                continue;
            // A later part counts as newer than an earlier one: if both move the node, the later
            // one writes. The set is gathered afresh each frame, so a part that has ended blocks
            // nothing more.
            const std::optional<double> left = runs[i]->advance(
                {context.node, context.stopped, context.blocked | writesFrom(i + 1)}, step);
            if (left) {
                // Cleared before the halted check, so that an ended part is not advanced again if
                // the others go on later.
                runs[i].reset();
                least = std::min(least, *left);
            }
            if (context.halted())
                return {};
        }
        const bool done = std::ranges::none_of(runs, [](const RunPtr& run) { return run != nullptr; });
        return done ? std::optional(least) : std::nullopt;
    }

    Writes writes() const override { return writesFrom(0); }

private:
    Writes writesFrom(std::size_t first) const
    {
        Writes all = nothing;
        for (std::size_t i = first; i < runs.size(); ++i)
            all |= runs[i] ? runs[i]->writes() : nothing;
        return all;
    }

    std::vector<RunPtr> runs;
};

struct Parallel : Action {
    explicit Parallel(std::vector<ActionPtr> all)
        : parts(std::move(all))
    {
    }
    RunPtr start() const override { return std::make_unique<ParallelRun>(parts); }
    ActionPtr eased(Ease ease) const override { return std::make_shared<Parallel>(allEased(ease, parts)); }
    std::vector<ActionPtr> parts;
};

// Below zero, because 0 already means that no repetition is left.
constexpr int endless = -1;

class RepeatRun : public ActionRun {
public:
    RepeatRun(int times, ActionPtr repeated)
        : left(times)
        , action(std::move(repeated))
    {
        startNext();
    }

    std::optional<double> advance(const Context& context, double step) override
    {
        while (current) {
            const std::optional<double> rest = current->advance(context, step);
            if (!rest)
                return {};
            // An endless action of 0.3 seconds given a step of 1 runs through with 0.7, 0.4 and
            // 0.1 left, and the fourth round goes on into the next frame. A counted repeat has no
            // such stop for actions without length: three calls all happen in one frame.
            startNext();
            // What takes no time is repeated for ever only once a frame.
            if (context.halted() || (left == endless && *rest >= step))
                return {};
            step = *rest;
        }
        return step;
    }

    Writes writes() const override { return current ? current->writes() : nothing; }

private:
    void startNext()
    {
        // Starts a fresh run each time, so a moveBy sets out from where the last round ended. The
        // count falls at the start of a round: with 3, the constructor starts the first and leaves
        // 2. The endless value is below 0 and stays as it is.
        current = left != 0 ? action->start() : nullptr;
        if (left > 0)
            --left;
    }

    // Rounds not yet started, without the current one.
    int left;
    const ActionPtr action;
    RunPtr current;
};

struct Repeat : Action {
    Repeat(int count, ActionPtr repeated)
        : times(count)
        , action(std::move(repeated))
    {
    }
    RunPtr start() const override { return std::make_unique<RepeatRun>(times, action); }
    ActionPtr eased(Ease ease) const override
    {
        return std::make_shared<Repeat>(times, easedOrSame(ease, action));
    }
    int times;
    ActionPtr action;
};

}

namespace act {

ActionPtr moveTo(double seconds, Vec2 point)
{
    return moving(seconds, [point](Vec2) { return point; });
}

ActionPtr moveBy(double seconds, Vec2 way)
{
    // Measured from where the node stands when the tween begins, not from where it stood when the
    // action was made.
    return moving(seconds, [way](Vec2 from) { return from + way; });
}

ActionPtr scaleTo(double seconds, double scale)
{
    return scaleTo(seconds, scale, scale);
}

ActionPtr scaleTo(double seconds, double x, double y)
{
    return std::make_shared<Tween>(seconds, scale, [to = Vec2{x, y}](const Node& node) -> Change {
        return [from = Vec2{node.scaleX(), node.scaleY()}, to](Node& scaled, double progress) {
            const Vec2 now = between(from, to, progress);
            scaled.setScale(now.x, now.y);
        };
    });
}

ActionPtr rotateBy(double seconds, double degrees)
{
    return std::make_shared<Tween>(seconds, rotation, [degrees](const Node& node) -> Change {
        return [from = node.rotation(), degrees](
                   Node& turned, double progress) { turned.setRotation(from + degrees * progress); };
    });
}

ActionPtr fadeIn(double seconds)
{
    // Begins at 0 whatever the opacity was, so a visible node vanishes first unless the length is
    // 0.
    return fading(seconds, 0, 255);
}

ActionPtr fadeOut(double seconds)
{
    return fading(seconds, {}, 0);
}

ActionPtr fadeTo(double seconds, int to)
{
    return fading(seconds, {}, to);
}

ActionPtr place(Vec2 point)
{
    return std::make_shared<Moment>([point](const ActionRun::Context& context) {
        // Moments are advanced even when blocked, so this one has to check for itself. It names no
        // writes, and so does not hold back an older move.
        if (!(context.blocked & position))
            context.node.setPosition(point);
    });
}

ActionPtr delay(double seconds)
{
    // Writes nothing, so a delay neither blocks other actions nor is blocked by them.
    return change(seconds, [](Node&, double) {});
}

ActionPtr call(std::function<void()> callback)
{
    return std::make_shared<Moment>(
        [callback = std::move(callback)](const ActionRun::Context&) { callback(); });
}

ActionPtr removeSelf()
{
    // Once the node is off the stage, halted() keeps a surrounding sequence from going on to its
    // next part.
    return std::make_shared<Moment>([](const ActionRun::Context& context) { context.node.removeSelf(); });
}

ActionPtr sequence(std::vector<ActionPtr> parts)
{
    return std::make_shared<Sequence>(std::move(parts));
}

ActionPtr parallel(std::vector<ActionPtr> parts)
{
    return std::make_shared<Parallel>(std::move(parts));
}

ActionPtr repeat(int times, ActionPtr action)
{
    // A negative count becomes 0, since -1 would otherwise repeat for ever.
    return std::make_shared<Repeat>(std::max(times, 0), std::move(action));
}

ActionPtr forever(ActionPtr action)
{
    return std::make_shared<Repeat>(endless, std::move(action));
}

ActionPtr eased(Ease ease, ActionPtr action)
{
    // Each tween inside is eased on its own, not the whole: in a sequence of two moves both slow
    // down. An action with nothing to ease comes back unchanged.
    return easedOrSame(ease, action);
}

ActionPtr change(double seconds, std::function<void(Node&, double progress)> step)
{
    // Names no writes, so newer actions do not hold it back even if the step changes a property
    // that they change too.
    return std::make_shared<Tween>(seconds, nothing, [step = std::move(step)](Node&) { return step; });
}

}

namespace ease {

double out(double t)
{
    // Fast at first and slower towards the end: half the time gives 0.75.
    return t * (2 - t);
}

double backOut(double t)
{
    constexpr double overshoot = 1.70158; // goes a tenth too far
    const double back = t - 1;
    // Gives 0 at 0 and 1 at 1, but passes the goal in between: at 0.5 it is already about 1.088.
    return 1 + back * back * ((overshoot + 1) * back + overshoot);
}

}

// --- actions of a node

void Node::run(ActionPtr action, int tag)
{
    // The run starts now, but a tween reads the node only at its first advance. The frame number
    // lets that advance pass no time if it comes in this same frame.
    ownLife().actions.push_back(std::make_shared<Life::Acting>(action->start(), tag, stage::frameNumber()));
    if (entered)
        StageAccess::listMoving(*this);
}

void Node::stopActions()
{
    if (!life)
        return;
    // The list is emptied, but advanceActions may be going through its own copy; the flag tells
    // it, and the run that is just being advanced, to stop.
    for (const auto& acting : std::exchange(life->actions, {}))
        acting->stopped = true;
}

void Node::stopActions(int tag)
{
    if (!life)
        return;
    std::erase_if(life->actions, [tag](const auto& acting) {
        if (acting->tag == tag)
            acting->stopped = true;
        return acting->stopped;
    });
}

bool Node::acting(int tag) const
{
    // A stopped action can still be in the list until the frame's advance is over, so the flag is
    // checked as well.
    return life && std::ranges::any_of(life->actions, [tag](const auto& acting) {
        return !acting->stopped && acting->tag == tag;
    });
}

void StageAccess::advanceActions(Node& node, double step)
{
    if (!node.life || node.life->actions.empty())
        return;
    // Copying the shared pointers keeps each run alive even when a call within it stops it.
    // Actions added by such calls are not in the copy and wait for the next advance.
    const std::vector<std::shared_ptr<Node::Life::Acting>> actions
        = node.life->actions; // calls may change them
    for (std::size_t i = 0; i < actions.size(); ++i) {
        Node::Life::Acting& acting = *actions[i];
        if (acting.stopped || !node.onStage())
            continue;
        Writes blocked = nothing;
        // Later in the list is newer. Of two moves the second writes alone while the first keeps
        // counting its time; if the second ends earlier, the first takes over at the point its own
        // time has reached.
        for (std::size_t newer = i + 1; newer < actions.size(); ++newer)
            blocked |= actions[newer]->stopped ? nothing : actions[newer]->run->writes();
        // An action that was started in this frame shows its first state and makes its first calls.
        const double passed = acting.born == stage::frameNumber() ? 0 : step;
        if (acting.run->advance({node, acting.stopped, blocked}, passed))
            acting.stopped = true;
    }
    // Done after the loop and by flag, so that actions added meanwhile stay.
    std::erase_if(node.life->actions, [](const auto& acting) { return acting->stopped; });
}
