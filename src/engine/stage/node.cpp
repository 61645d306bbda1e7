/*
 * Keeps the tree of nodes: looks, order among siblings, lookup by name or tag, and the way from a
 * node's own coordinates to the screen. Setters go through set(), and a real change calls
 * changed(), which forgets the cached areas up the tree and asks for a new picture. Children are
 * held by their parent, which they point back to; leaving ones make gaps, and sorting waits until
 * children() is asked. Since handlers of entering and leaving may change the tree themselves,
 * add() and release() look again after calling them.
 */
#include "engine/stage/node.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <typeinfo>

#include "core/log.h"
#include "engine/stage/stage.h"
#include "engine/stage/stage_parts.h"

namespace {

// Not synchronised, just like the arrivals in adopt(): nodes must be made and destroyed in one
// thread.
int liveNodes = 0;

// Setting the same again costs no new picture.
template <class Kind> bool set(Kind& field, const Kind& value)
{
    if (field == value)
        return false;
    field = value;
    return true;
}

// Huge but finite, since infinity times a zero scale would give no number at all.
constexpr Rect everywhere{{-1e9, -1e9}, {2e9, 2e9}};

double radians(double degrees)
{
    return degrees * std::numbers::pi / 180;
}

}

Node::Node()
{
    ++liveNodes;
}

Node::~Node()
{
    --liveNodes;
    StageAccess::unlistMoving(*this);
    timers::cancelAll(*this);
    // Others may hold a child longer than its parent lives; it must not point back to a dead one.
    // Gaps are null.
    for (const auto& child : below)
        if (child)
            child->above = nullptr;
}

int StageAccess::countNodes()
{
    return liveNodes;
}

// Stops at the first node without a reach, for those above it have lost theirs already. Several
// changes between two pictures therefore don't climb the whole tree each time.
void Node::changed() const
{
    // A node knows its reach only while all below it know theirs.
    for (const Node* node = this; node && node->reach; node = node->above)
        node->reach.reset();
    stage::invalidate();
}

Node::Life& Node::ownLife() const
{
    if (!life)
        life = std::make_unique<Life>();
    return *life;
}

// --- place

void Node::setPosition(Vec2 point)
{
    if (set(looks.position, point))
        changed();
}

void Node::setAnchor(Vec2 point)
{
    if (set(looks.anchor, point))
        changed();
}

void Node::setScale(double x, double y)
{
    // Both are set before the test; joined by || in one expression, a new x would keep y from
    // being set.
    const bool newX = set(looks.scaleX, x), newY = set(looks.scaleY, y);
    if (newX || newY)
        changed();
}

void Node::setRotation(double degrees)
{
    if (set(looks.rotation, degrees))
        changed();
}

void Node::setTilt(double degrees)
{
    if (set(looks.tilt, degrees))
        changed();
}

void Node::setFlipped(bool x, bool y)
{
    const bool newX = set(looks.flippedX, x), newY = set(looks.flippedY, y);
    if (newX || newY)
        changed();
}

void Node::setSize(Size size)
{
    if (set(looks.size, size))
        changed();
}

// --- looks

void Node::setVisible(bool on)
{
    if (set(looks.visible, on))
        changed();
}

void Node::setOpacity(int opacity)
{
    // Clamped before the cast, which would wrap: 300 becomes 255 and not 44.
    if (set(looks.opacity, std::uint8_t(std::clamp(opacity, 0, 255))))
        changed();
}

void Node::setTint(Colour colour)
{
    if (set(looks.tint, colour))
        changed();
}

void Node::passOpacity(bool on)
{
    if (set(looks.passesOpacity, on))
        changed();
}

void Node::passTint(bool on)
{
    if (set(looks.passesTint, on))
        changed();
}

void Node::setSubtreeOpacity(int opacity)
{
    setOpacity(opacity);
    for (const auto& child : children())
        child->setSubtreeOpacity(opacity);
}

void Node::setBlend(Blend factors)
{
    if (set(looks.blend, factors))
        changed();
}

void Node::setProgram(std::shared_ptr<Program> shader)
{
    if (set(looks.program, shader))
        changed();
}

void Node::setSecondTexture(std::shared_ptr<Texture> texture)
{
    if (set(looks.second, texture))
        changed();
}

void Node::setName(std::string_view name)
{
    looks.name = name;
}

void Node::setTag(int tag)
{
    looks.tag = tag;
}

Value& Node::values()
{
    Value& values = ownLife().values;
    if (values.isNone())
        values = Value::record();
    return values;
}

// --- tree

const std::vector<std::shared_ptr<Node>>& Node::children() const
{
    // The result is the node's own list. Whoever adds or removes children while walking through it
    // must take a copy, as removeChildren() does.
    if (gaps > 0 || unsorted)
        tidyChildren();
    return below;
}

void Node::tidyChildren() const
{
    // Gaps go first, since the comparison below looks into both nodes.
    if (std::exchange(gaps, 0) > 0)
        std::erase(below, nullptr);
    if (std::exchange(unsorted, false))
        std::ranges::sort(below, [](const auto& a, const auto& b) {
            // Among equal z, whoever came first comes first.
            return a->looks.z != b->looks.z ? a->looks.z < b->looks.z : a->arrival < b->arrival;
        });
    // The seat is the child's index in below; isParentOf() and release() find it there without a
    // search, so it must be renewed whenever places shift.
    for (std::uint32_t n = 0; n < below.size(); ++n)
        below[n]->seat = n;
}

void Node::setZ(int order)
{
    if (!set(looks.z, order))
        return;
    // Only noted: however many children change their z, they are sorted once, when the list is
    // next asked for.
    if (above)
        above->unsorted = true;
    changed();
}

void Node::add(std::shared_ptr<Node> child)
{
    if (!child)
        return;
    // Would make a ring, in which the walks up and down the tree would not end.
    if (StageAccess::isWithin(*this, *child))
        throw std::logic_error("a node can't be added below itself: " + looks.name);
    // adopt() gives out a new number each time, so a changed one shows that a handler has added
    // the child somewhere. If it was 7 and is 12 after the release, this call leaves the child
    // where it is.
    const std::uint32_t visit = child->arrival;
    if (child->above)
        child->above->release(*child, false);
    // Handlers of its exit may have put it elsewhere, or this node into it: what they did is newer.
    if (child->arrival == visit && !StageAccess::isWithin(*this, *child))
        adopt(std::move(child));
}

void Node::add(std::shared_ptr<Node> child, int z)
{
    // Set before it is added, so that adopt() compares the right z.
    if (child)
        child->setZ(z);
    add(std::move(child));
}

void Node::add(std::shared_ptr<Node> child, int z, int tag)
{
    if (child)
        child->setTag(tag);
    add(std::move(child), z);
}

void Node::adopt(std::shared_ptr<Node> child)
{
    static std::uint32_t arrivals = 0;
    Node& added = *child;
    added.above = this;
    added.arrival = ++arrivals;
    // The newcomer has the latest arrival, so it stands right at the end unless the last one has a
    // higher z: 0 after 0 needs no sorting, 0 after 5 does. A gap at the end can't be compared and
    // counts as unsorted.
    const bool follows = below.empty() || (below.back() && below.back()->looks.z <= added.looks.z);
    unsorted = unsorted || !follows;
    added.seat = std::uint32_t(below.size());
    below.push_back(std::move(child));
    changed();
    // Comes last, when the tree is whole again, since handlers may change it.
    if (live)
        StageAccess::enter(added);
}

void Node::standFor(const Node& sibling)
{
    // Takes over the sibling's turn among equal z: with its arrival 3 instead of 9, this node
    // comes before one that has 4.
    arrival = sibling.arrival;
    if (above)
        above->unsorted = true;
    changed();
}

bool Node::isParentOf(const Node& child) const
{
    // The seat may stem from another parent or be out of date, so it is only a hint: the bounds
    // and the pointer decide.
    return child.seat < below.size() && below[child.seat].get() == &child;
}

// The child keeps its parent until it has left: handlers of its exit may still ask for it. By then it is
// no child any more, so that they may remove it again without harm.
void Node::release(Node& child, bool cleanUp)
{
    if (!isParentOf(child))
        return;
    // Holds the child while its place is emptied and handlers run; the parent may have been its
    // last owner.
    const std::shared_ptr<Node> leaving = below[child.seat];
    if (cleanUp)
        touches::cancelWithin(child);
    if (!isParentOf(child)) // a cancelled touch may have changed the tree
        return;
    // Leaves a gap instead of closing up, so that the seats of the others stay right.
    below[child.seat].reset();
    // Gaps count in the size: of 8 places, 4 may be empty, and the fifth to leave has the list
    // tidied.
    if (++gaps > below.size() / 2) // however many leave, each costs the same
        tidyChildren();
    changed();
    stage::keepUntilFrameEnds(leaving);
    const std::uint32_t visit = child.arrival;
    StageAccess::exit(child);
    if (cleanUp)
        StageAccess::cleanUp(child);
    if (child.arrival == visit) // else a handler has added it anew
        child.above = nullptr;
}

void Node::removeSelf()
{
    if (above)
        above->release(*this, true);
}

void Node::detach()
{
    // Unlike removeSelf(), it cancels no touches and skips the clean-up, as add() does when a node
    // moves to another parent.
    if (above)
        above->release(*this, false);
}

void Node::removeChildren()
{
    // A copy, because release() changes the list and handlers may do so too. Whoever has left or
    // moved in the meantime is skipped by the test of above; what handlers add stays.
    const std::vector<std::shared_ptr<Node>> leaving = children();
    for (const auto& child : leaving)
        if (child->above == this)
            release(*child, true);
}

void Node::removeChild(int tag)
{
    if (Node* found = child(tag))
        found->removeSelf();
}

Node* Node::child(int tag) const
{
    const auto& all = children();
    const auto found = std::ranges::find(all, tag, [](const auto& child) { return child->looks.tag; });
    return found == all.end() ? nullptr : found->get();
}

Node* Node::childNamed(std::string_view name) const
{
    const auto& all = children();
    const auto found = std::ranges::find(
        all, name, [](const auto& child) -> std::string_view { return child->looks.name; });
    return found == all.end() ? nullptr : found->get();
}

Node* Node::findBelow(std::string_view name) const
{
    // Goes deep first: all below one child is searched before its next sibling, so the first match
    // isn't necessarily the nearest.
    for (const auto& child : children()) {
        if (child->looks.name == name)
            return child.get();
        if (Node* found = child->findBelow(name))
            return found;
    }
    return nullptr;
}

Node* Node::findNode(std::string_view name) const
{
    if (Node* direct = childNamed(name))
        return direct;
    if (Node* deeper = findBelow(name))
        return deeper;
    // The whole name is tried first, so a node may have a slash in its own. Otherwise "menu/ok"
    // looks for "menu" and then for "ok" from there. Only the first "menu" found is searched.
    const auto end = name.find('/');
    const Node* outer = end == name.npos ? nullptr : findNode(name.substr(0, end));
    return outer ? outer->findNode(name.substr(end + 1)) : nullptr;
}

void Node::missing(std::string_view wanted) const
{
    std::string place;
    // Built from here up, each name put before the last; nameless nodes are left out.
    for (const Node* node = this; node; node = node->above)
        if (!node->looks.name.empty())
            place = place.empty() ? node->looks.name : node->looks.name + "/" + place;
    throw std::runtime_error((place.empty() ? "a nameless tree" : place)
        + (findNode(wanted) ? " has another kind of node named " : " has no node named ")
        + std::string(wanted));
}

// One for each kind: a screen may ask again in every frame.
Node& Node::keepStandIn(std::shared_ptr<Node> node) const
{
    auto& standIns = ownLife().standIns;
    const Node& wanted = *node;
    // Compares the actual classes. If there is one of this kind already, the new node is dropped,
    // and what was done to the earlier one still shows.
    for (const auto& standIn : standIns)
        if (Node& present = *standIn; typeid(present) == typeid(wanted))
            return present;
    return *standIns.emplace_back(std::move(node));
}

std::shared_ptr<Node> Node::copy() const
{
    auto twin = std::make_shared<Node>();
    copyTo(*twin);
    return twin;
}

void Node::copyTo(Node& other) const
{
    // Looks and children are copied; listeners and values, which hang on life, are not. Children
    // that the other node has already are kept.
    other.looks = looks;
    other.below.reserve(other.below.size() + below.size());
    for (const auto& child : children())
        if (child->copiesWithParent())
            other.add(child->copy());
}

// --- geometry

Transform Node::toParent() const
{
    double yScale = looks.scaleY;
    if (looks.tilt != 0) {
        // Seen from the front, on a parent that may be tilted itself.
        const double around = above ? above->wholeTilt() : 0;
        // The parent's own scale brings in its cosine, so it is divided out here. A tilt of 60 on
        // an upright parent halves the height; -60 on a parent tilted by 60 doubles it, which
        // undoes the parent's half.
        yScale *= std::cos(radians(around + looks.tilt)) / std::cos(radians(around));
    }
    // Shifts the anchor to the position: with a size of 100 by 40 and an anchor of (0.5, 0.5), the
    // node begins at (-50, -20) from it before scaling and rotation.
    return Transform::placing(looks.position, -looks.rotation, {looks.scaleX, yScale})
        .shifted({-looks.anchor.x * looks.size.width, -looks.anchor.y * looks.size.height});
}

double Node::wholeTilt() const
{
    return looks.tilt + (above ? above->wholeTilt() : 0);
}

Transform Node::toScreen() const
{
    Transform place = toParent();
    // Each parent first moves its content by its inner offset and then places itself;
    // subtreeArea() must reckon the same way.
    for (const Node* node = above; node; node = node->above)
        place = node->toParent() * place.movedBy(node->innerOffset());
    return place;
}

Vec2 Node::screenPoint(Vec2 own) const
{
    return toScreen().apply(own);
}

Vec2 Node::ownPoint(Vec2 screen) const
{
    // Needs a transform that can be inverted; holds() asks flat() about that first.
    return toScreen().inverted().apply(screen);
}

// Some pictures reach beyond their node's area, outlines and shadows do, but none by more than that area's
// own size. A node without a size may draw anywhere.
Rect Node::pictureArea() const
{
    const Size size = looks.size;
    // One size more on each side: 100 by 40 reaches from (-100, -40) to (200, 80).
    return size.width > 0 && size.height > 0
        ? Rect{{-size.width, -size.height}, {3 * size.width, 3 * size.height}}
        : everywhere;
}

const Rect& Node::subtreeArea() const
{
    // Asking the children fills in their reach before this one's, which is what lets changed()
    // stop early. The reference holds until the next change.
    if (reach)
        return *reach;
    Rect area = pictureArea();
    for (const auto& child : children()) {
        const Transform place = child->toParent().movedBy(innerOffset());
        const Rect& inChild = child->subtreeArea();
        // How much of a tilted one is seen also depends on this node's parents.
        area = area.around(child->looks.tilt == 0 ? place.bounds(inChild) : everywhere);
    }
    return reach.emplace(area);
}

Rect Node::box() const
{
    return toParent().bounds({{}, looks.size});
}

bool Node::holds(Vec2 screen) const
{
    const Transform place = toScreen();
    // A node scaled to nothing has no inverse and holds no point.
    return !place.flat() && Rect{{}, looks.size}.contains(place.inverted().apply(screen));
}

// --- time and touches

void Node::animateByItself(bool on)
{
    animated = on;
    // Before the node has entered the stage, only the wish is noted.
    if (on && entered)
        StageAccess::listMoving(*this);
}

TouchListener& Node::listen(TouchListener listener)
{
    // Held by pointer, so the returned reference stays good when the list grows.
    return *ownLife().listeners.emplace_back(std::make_shared<TouchListener>(std::move(listener)));
}

void Node::stopListening()
{
    if (life)
        touches::forget(std::exchange(life->listeners, {}));
}
