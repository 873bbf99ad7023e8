// The puppets that the game asks for by name, as they were drawn. With FILMS=1, film strips of their moves
// lie beside the test program.
#include "hud/Puppet.h"
#include "framework/RealContent.h"
#include "platform/Image.h"

#include <sstream>

namespace {

// A puppet, or one that hangs on it and plays moves of its own, such as a face.
struct Role {
    const char *pack, *skeleton, *puppet, *moves;
};

const Role ROLES[] = {
    {"AnimPersAndSkill_1", "AnimPers_1", "AnimPers_1", "idle attack happy upset attack_ult"},
    {"AnimPersAndSkill_1", "AnimPers_1", "anim_cat_head", "mouth angry happy upset"},
    {"AnimPersAndSkill_2", "AnimPers_2", "AnimPers_2", "idle attack happy upset"},
    {"AnimPersAndSkill_2", "AnimPers_2", "anim_redhat_head",
     "anim_redhat_head_blinking anim_redhat_head_attack anim_redhat_head_smile anim_redhat_head_upset"},
    {"AnimPersAndSkill_3", "AnimPers_3", "AnimPers_3", "idle attack happy upset"},
    {"AnimPersAndSkill_3", "AnimPers_3", "anim_pigthree_head", "mouth happy sad"},
    {"AnimPersAndSkill_3", "AnimPers_3", "anim_pigtwo_body", "blinking upset"},
    {"AnimPersAndSkill_3", "AnimPers_3", "pigone_head", "blink mouth upset"},
    {"AnimBoss_0", "AnimBoss_0", "AnimBoss_0", "idle attack happy upset damage"},
    {"AnimBoss_1", "AnimBoss_1", "AnimBoss_1", "idle attack happy upset damage"},
    {"AnimBoss_2", "AnimBoss_2", "AnimBoss_2", "idle attack happy upset damage"},
    {"AnimBoss_3", "AnimBoss_3", "AnimBoss_3", "idle attack happy upset damage"},
};

struct PuppetTest : testing::Test, RealContent {
    static constexpr int WIDTH = 640, HEIGHT = 720, PICTURES = 16;

    PuppetTest() : RealContent(WIDTH, HEIGHT) {}

    // A move from its beginning, and how it goes over into the rest.
    void film(Armature& puppet, const std::string& name, const std::string& move) {
        constexpr int COLUMNS = 8, WIDE = WIDTH * 3 / 8, HIGH = HEIGHT * 3 / 8;
        Bitmap sheet(WIDE * COLUMNS, HIGH * PICTURES / COLUMNS);
        puppet.play(move);
        for (int picture = 0; picture < PICTURES; ++picture) {
            sheet.copy(stage->picture().scaled(WIDE, HIGH), {0, 0, WIDE, HIGH},
                       {float(picture % COLUMNS * WIDE), float(picture / COLUMNS * HIGH)});
            stage.wait(move == "idle" ? 1 : 0.12);
        }
        StageForTests::save(sheet, name + " " + move);
    }
};

}

TEST_F(PuppetTest, EachIsThereWithAllItsMovesAndPictures) {
    systemManager.screensLayer()->add(std::make_shared<Quad>(WIDTH, HEIGHT, 0x8d5a86));
    std::shared_ptr<Armature> whole;
    for (const Role& role : ROLES) {
        SCOPED_TRACE(std::string(role.skeleton) + ", " + role.puppet);
        const bool hangs = whole && std::string_view(role.skeleton) == whole->name();
        if (!hangs) {
            const Pack pack = load(role.pack);
            whole = makePuppet(*pack, role.pack, role.skeleton);
            ASSERT_TRUE(whole);
        }
        Bone* holder = hangs ? whole->bone(role.puppet) : nullptr;
        const std::shared_ptr<Armature> puppet = hangs ? holder ? holder->armature() : nullptr : whole;
        ASSERT_TRUE(puppet);
        std::istringstream moves(role.moves);
        for (std::string move; moves >> move;)
            EXPECT_TRUE(puppet->hasAnimation(move)) << move;
        if (hangs || !std::getenv("FILMS"))
            continue;
        systemManager.screensLayer()->add(whole->display());
        std::istringstream again(role.moves);
        for (std::string move; again >> move;)
            film(*whole, role.puppet, move);
        whole->display()->removeFromParent();
    }
    EXPECT_TRUE(logged.lines.empty()) << logged.lines.front();
}
