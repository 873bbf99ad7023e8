/*
 * Checks display trees by moving objects between containers, measuring them in different
 * coordinate spaces and playing a clip of frames. Small helpers build named containers and join
 * the child names into one string, so a whole child order can be compared at once. The listener
 * test needs a stage, because its events are sent when a branch joins or leaves one. The others
 * work on bare objects, and the clip gets its time from a clock advanced by hand.
 */
#include "tools/StageForTests.h"

#include "platform/display/Image.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

std::shared_ptr<Container> box(std::string name) {
    auto box = std::make_shared<Container>();
    box->setName(std::move(name));
    return box;
}

std::string names(const Container& container) {
    std::string names;
    for (const auto& child : container.children())
        names += child->name();
    return names;
}

void expectNear(const Rect& rect, const Rect& expected) {
    for (auto side : {&Rect::x, &Rect::y, &Rect::width, &Rect::height})
        EXPECT_NEAR(rect.*side, expected.*side, 0.001f);
}

}

TEST(Container, KeepsTheOrderThatItIsGiven) {
    auto parent = box(""), other = box("");
    for (const char* name : {"a", "b", "c", "d"})
        parent->add(box(name));
    // Adding a child that is already there moves it to the end without doubling it, so abcd
    // becomes bcda.
    parent->add(parent->at(0)); // comes to the top
    EXPECT_EQ(names(*parent), "bcda");
    // Inserting a present child moves it as well: bcda becomes bacd. Giving c to the other
    // container then takes it out of this one, which leaves bad.
    parent->insert(parent->find("a"), 1);
    other->add(parent->find("c"));
    EXPECT_EQ(names(*parent) + " " + names(*other), "bad c");
    static_cast<Container&>(*parent->at(0)).add(parent); // can't hold what holds it
    EXPECT_EQ(parent->parent(), nullptr);
    EXPECT_FALSE(parent->remove(other.get()));
}

TEST(Container, ListenersMayChangeTheTreeWhileItIsToldOfTheStage) {
    StageForTests stage;
    std::vector<std::string> heard;
    auto parent = box("parent"), restless = box("restless"), calm = box("calm");
    parent->add(restless);
    parent->add(calm);
    auto tell = [&](DisplayObject& object, Event<> event) {
        return object.on(event,
                         [&heard, &object, event] { heard.push_back(object.name() + " " + event.name); });
    };
    // The recording listeners come before those that change the tree, so a word is noted before
    // its event causes the next move. Joining the stage makes restless take the parent off again,
    // and leaving makes restless quit the parent, all inside the one add below.
    Listener listeners[] = {
        tell(*restless, DisplayObject::ADDED_TO_STAGE),
        tell(*restless, DisplayObject::REMOVED_FROM_STAGE),
        tell(*calm, DisplayObject::ADDED_TO_STAGE),
        tell(*calm, DisplayObject::REMOVED_FROM_STAGE),
        restless->on(DisplayObject::ADDED_TO_STAGE, [&] { parent->removeFromParent(); }),
        restless->on(DisplayObject::REMOVED_FROM_STAGE, [&] { restless->removeFromParent(); })};
    stage->add(parent);
    EXPECT_EQ(stage->count(), 0);
    EXPECT_EQ(names(*parent), "calm");
    // The calm one was never there long enough to hear of it, but for its end.
    EXPECT_THAT(heard,
                ElementsAre("restless addedToStage", "restless removedFromStage", "calm removedFromStage"));
}

TEST(Container, KnowsWhatItCoversInAnySpace) {
    auto root = box(""), parent = box(""), sibling = box("");
    auto quad = std::make_shared<Quad>(10, 20);
    root->add(parent);
    root->add(sibling);
    parent->add(quad);
    parent->setPosition({100, 50});
    parent->setScale(2);
    quad->setPivot({5, 10});
    quad->setRotation(float(M_PI / 2));
    sibling->setPosition({10, 10});
    // About its pivot the quad spans -5 to 5 by -10 to 10, and the quarter turn swaps these. The
    // parent then doubles that and shifts it by 100, 50, so the left edge is 100 - 2 * 10 = 80.
    expectNear(quad->bounds(parent.get()), {-10, -5, 20, 10});
    expectNear(parent->bounds(root.get()), {80, 40, 40, 20});
    expectNear(quad->bounds(sibling.get()), {70, 30, 40, 20});
    // At scale 1 the parent is 20 wide, so a width of 80 means a scale of 4. The vertical scale
    // stays 2, hence the height of 20.
    parent->setWidth(80);
    EXPECT_FLOAT_EQ(parent->scaleX(), 4);
    EXPECT_FLOAT_EQ(parent->height(), 20);
    // The global point is the parent's origin, where the quad's pivot lies, so the answer is the
    // pivot whatever the scale and rotation.
    Point there = quad->toLocal({100, 50});
    EXPECT_NEAR(there.x, 5, 0.001f);
    EXPECT_NEAR(there.y, 10, 0.001f);
}

TEST(Container, AMatrixIsTakenApartAndPutTogetherAgain) {
    Quad quad(10, 10);
    quad.setPivot({3, 4});
    for (const Matrix& matrix :
         {Matrix{2, 0, 0, 3, 10, 20}, Matrix{0, 2, -2, 0, 1, 2}, Matrix{-1, 0, 0, 1, 0, 0},
          Matrix{1, 0.5f, -0.2f, 1, 5, 6}, Matrix{-1, 0, 0, -1, 0, 0}}) {
        quad.setMatrix(matrix);
        const Matrix seen = quad.matrix();
        for (auto part : {&Matrix::a, &Matrix::b, &Matrix::c, &Matrix::d, &Matrix::tx, &Matrix::ty})
            EXPECT_NEAR(seen.*part, matrix.*part, 0.0001f);
    }
    // A quarter turn at scale 2 must be read as a rotation, not as a pair of skews that would give
    // the same matrix.
    quad.setMatrix({0, 2, -2, 0, 0, 0});
    EXPECT_FLOAT_EQ(quad.rotation(), float(M_PI / 2));
    EXPECT_EQ(quad.skewX(), 0);
}

TEST(FrameClip, PlaysItsFramesOnAClock) {
    std::vector<std::shared_ptr<Texture>> frames;
    for (int i = 0; i < 4; i++)
        frames.push_back(Texture::fromBitmap(Bitmap(10 + i, 10)));
    // Ten frames a second make 0.1 seconds a frame. After 0.25 seconds frame 2 shows, 12 wide;
    // after 0.5 the clip has wrapped once and shows frame 1.
    auto clip = std::make_shared<FrameClip>(frames, 10);
    Clock clock;
    int completed = 0;
    Listener listener = clip->on(FrameClip::COMPLETE, [&] { completed++; });
    clock.add(clip);
    clock.advance(0.25);
    EXPECT_EQ(clip->currentFrame(), 2);
    EXPECT_EQ(clip->width(), 12);
    clock.advance(0.25);
    EXPECT_EQ(clip->currentFrame(), 1);
    clip->setLoop(false);
    // Without the loop the clip stops on its last frame, and reaching that end is the second
    // completion after the earlier wrap. Playing again starts from frame 0.
    clock.advance(10);
    EXPECT_EQ(clip->currentFrame(), 3);
    EXPECT_FALSE(clip->playing());
    EXPECT_EQ(completed, 2);
    clip->play();
    clock.advance(0.05);
    EXPECT_EQ(clip->currentFrame(), 0);
}
