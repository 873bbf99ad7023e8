// The puppets that the game asks for by name, as they were drawn. With FILMS=1, film strips of their moves
// lie beside the test program. `tools/look film` makes one of them.
#include "framework/RealContent.h"
#include "platform/display/Image.h"
#include "platform/motion/Skeleton.h"

#include <sstream>

namespace {

// A puppet; or one that hangs on it and plays moves of its own, such as a face.
struct Role {
    // The pack to load, the skeleton data in it, the puppet to look at, and the names of its
    // moves, separated by spaces.
    const char *pack, *skeleton, *puppet, *moves;
    // The puppet that is built instead when this one hangs on it, from a bone that bears the name
    // in puppet. Null for a puppet that stands by itself.
    const char* on = nullptr;
};

constexpr const char* VILLAIN = "idle attack happy upset damage";

const Role ROLES[] = {
    {"AnimPersAndSkill_1", "AnimPers_1", "AnimPers_1", "idle attack happy upset attack_ult"},
    {"AnimPersAndSkill_1", "AnimPers_1", "anim_cat_head", "mouth angry happy upset", "AnimPers_1"},
    {"AnimPersAndSkill_2", "AnimPers_2", "AnimPers_2", "idle attack happy upset"},
    {"AnimPersAndSkill_2", "AnimPers_2", "anim_redhat_head",
     "anim_redhat_head_blinking anim_redhat_head_attack anim_redhat_head_smile anim_redhat_head_upset",
     "AnimPers_2"},
    {"AnimPersAndSkill_3", "AnimPers_3", "AnimPers_3", "idle attack happy upset"},
    {"AnimPersAndSkill_3", "AnimPers_3", "anim_pigthree_head", "mouth happy sad", "AnimPers_3"},
    {"AnimPersAndSkill_3", "AnimPers_3", "anim_pigtwo_body", "blinking upset", "AnimPers_3"},
    {"AnimPersAndSkill_3", "AnimPers_3", "pigone_head", "blink mouth upset", "AnimPers_3"},
    {"AnimBoss_0", "AnimBoss_0", "AnimBoss_0", VILLAIN},
    {"AnimBoss_1", "AnimBoss_1", "AnimBoss_1", VILLAIN},
    {"AnimBoss_2", "AnimBoss_2", "AnimBoss_2", VILLAIN},
    {"AnimBoss_3", "AnimBoss_3", "AnimBoss_3", VILLAIN},
    {"AnimBoss_4", "AnimBoss_4", "AnimBoss_4", VILLAIN},
    {"AnimBoss_5", "AnimBoss_5", "AnimBoss_5", VILLAIN},
    {"Location1", "AnimLocation1", "AnimLocation1", "tmp"},
    {"Location2", "AnimLocation2", "AnimLocation2", "tmp"},
    {"Location3", "AnimLocation3", "AnimLocation3", "tmp"},
    {"AnimPersAndSkill_1", "AnimSkillCatTwo", "AnimSplashA", "show idle hide"},
    {"AnimPersAndSkill_1", "AnimSkillCatTwo", "AnimElementPawA", "action idle hide"},
    {"AnimPersAndSkill_1", "AnimSkillCatTwo", "AnimElementPawB", "show action hide"},
    {"AnimPersAndSkill_2", "AnimSkillRedHatOne", "AnimTarget",
     "AnimTargetEmerging AnimTargetIdle AnimTargetVanish"},
    {"AnimPersAndSkill_2", "AnimSkillRedHatOne", "AnimRedEffect", "RedEffect"},
    {"AnimPersAndSkill_2", "AnimSkillRedHatTwo", "AnimBean", "BeanFly BeanGrow"},
    {"AnimPersAndSkill_2", "AnimSkillRedHatTwo", "AnimTrace", "AnimTrace"},
    {"AnimPersAndSkill_2", "AnimSkillRedHatTwo", "AnimGreenExplosion", "AnimGreenExplosion"},
    {"AnimPersAndSkill_2", "AnimSkillRedHatTwo", "AnimPlusCell", "AnimPlusCell"},
    {"AnimPersAndSkill_2", "AnimSkillRedHatTwo", "AnimSelectCell", "AnimSelectCell"},
    {"AnimPersAndSkill_3", "AnimSkillPigsOne", "AnimRedRays", "AnimRedRays"},
    {"AnimPersAndSkill_3", "AnimSkillPigsOne", "AnimOrangeRays", "AnimOrangeRays"},
    {"AnimPersAndSkill_3", "AnimSkillPigsOne", "AnimYellowRays", "AnimYellowRays"},
    {"AnimPersAndSkill_3", "AnimSkillPigsOne", "AnimGreenRays", "AnimGreenRays"},
    {"AnimPersAndSkill_3", "AnimSkillPigsOne", "AnimBlueRays", "AnimBlueRays"},
    {"AnimPersAndSkill_3", "AnimSkillPigsOne", "AnimPurpleRays", "AnimPurpleRays"},
    {"AnimPersAndSkill_3", "AnimSkillPigsTwo", "AnimIceArrow", "AnimIceArrow"},
    {"AnimPersAndSkill_3", "AnimSkillPigsTwo", "AnimIceSnow", "AnimIceSnow"},
    {"AnimPersAndSkill_3", "AnimSkillPigsTwo", "AnimIce", "AnimIceEmerging AnimIceActive"},
    {"AnimPersAndSkill_3", "AnimSkillPigsTwo", "AnimDrops", "AnimDrops"},
};

struct PuppetTest : testing::Test, RealContent {
    static constexpr int WIDTH = 640, HEIGHT = 720, PICTURES = 16;

    PuppetTest() : RealContent(WIDTH, HEIGHT) {}

    // Null when the puppet cannot be built, which callers must check. The data is registered under
    // the skeleton's name, but the atlas is looked up under the pack's. A factory of its own for
    // each call keeps the data of other roles out.
    std::shared_ptr<Armature> build(const Role& role) {
        const Pack pack = load(role.pack);
        const Json* data = pack->getObject(std::string(role.skeleton) + "_skeleton");
        SkeletonFactory puppets;
        puppets.addData(role.skeleton,
                        data ? SkeletonData::fromJson(*data, std::string(role.skeleton) + "_skeleton.json")
                             : nullptr);
        puppets.addAtlas(role.skeleton, pack->getTextureAtlas(role.pack));
        return puppets.build(role.on ? role.on : role.puppet);
    }

    // A move from its beginning, and how it goes over into the rest.
    Bitmap film(const std::shared_ptr<Armature>& whole, Armature& puppet, const std::string& name,
                const std::string& move) {
        // A picture is 640 * 3 / 8 = 240 by 720 * 3 / 8 = 270, so 16 of them in 8 columns make a
        // sheet of 1920 by 540.
        constexpr int COLUMNS = 8, WIDE = WIDTH * 3 / 8, HIGH = HEIGHT * 3 / 8;
        Bitmap sheet(WIDE * COLUMNS, HIGH * PICTURES / COLUMNS);
        // Puppets with a bone named "all" are placed near the upper left corner, the others in the
        // middle of the stage.
        whole->display()->setPosition(whole->bone("all") ? Point{40, 20} : Point{WIDTH / 2, HEIGHT / 2});
        systemManager.screensLayer()->add(whole->display());
        // Only the whole is added to the clock, even if the move is played by a puppet hanging on
        // it, which gets its time through the whole.
        Armature::sharedClock().add(whole);
        puppet.play(move);
        // These moves are filmed a second apart, 16 seconds in all; the others take 16 * 0.12 =
        // 1.92 seconds.
        const bool isLong = move == "idle" || (move == "upset" && name.starts_with("AnimBoss"));
        for (int picture = 0; picture < PICTURES; ++picture) {
            // Taken before the wait, so the first picture shows the start of the move. Picture 9
            // goes to column 1 of row 1, at {240, 270}.
            sheet.copy(stage->picture().scaled(WIDE, HIGH), {0, 0, WIDE, HIGH},
                       {float(picture % COLUMNS * WIDE), float(picture / COLUMNS * HIGH)});
            stage.wait(isLong ? 1 : 0.12);
        }
        // The same puppet is filmed once for each move, so it has to leave the clock and the stage
        // before it is added again.
        Armature::sharedClock().remove(whole.get());
        whole->display()->removeFromParent();
        return sheet;
    }
};

}

TEST_F(PuppetTest, EachIsThereWithAllItsMovesAndPictures) {
    systemManager.screensLayer()->add(std::make_shared<Quad>(WIDTH, HEIGHT, 0x8d5a86));
    // What was logged until now does not count; from here on a single line fails the test at its
    // end.
    logged.lines.clear();
    for (const Role& role : ROLES) {
        SCOPED_TRACE(std::string(role.skeleton) + ", " + role.puppet);
        const std::shared_ptr<Armature> whole = build(role);
        ASSERT_TRUE(whole);
        Bone* holder = role.on ? whole->bone(role.puppet) : nullptr;
        // A hanging puppet is taken from its bone. If the bone is missing this is null, and the
        // check below ends the test there instead of following a null pointer.
        const std::shared_ptr<Armature> puppet = role.on ? holder ? holder->armature() : nullptr : whole;
        ASSERT_TRUE(puppet);
        std::istringstream moves(role.moves);
        for (std::string move; moves >> move;) {
            EXPECT_TRUE(puppet->hasAnimation(move)) << move;
            // Any value of FILMS will do, even an empty one.
            if (std::getenv("FILMS"))
                StageForTests::save(film(whole, *puppet, role.puppet, move),
                                    std::string(role.puppet) + " " + move);
        }
    }
    // The message is only put together when the check fails, so front() is not called on an empty
    // list.
    EXPECT_TRUE(logged.lines.empty()) << logged.lines.front();
}

// PUPPET=AnimBoss_0/AnimBoss_0 MOVE=happy PICTURE=out.png
TEST_F(PuppetTest, IsFilmedWhenSomebodyAsks) {
    const char *wanted = std::getenv("PUPPET"), *move = std::getenv("MOVE"), *file = std::getenv("PICTURE");
    if (!wanted || !move || !file)
        GTEST_SKIP() << "only for tools/look";
    // "AnimBoss_0/AnimBoss_0" is split into the folder of the pack and the name of the puppet.
    const std::filesystem::path path = wanted;
    const std::string pack = path.parent_path(), name = path.filename();
    // The request does not say which skeleton holds the puppet, so each one in the folder is tried
    // until one can build it.
    for (const auto& entry : std::filesystem::directory_iterator("content/packs/" + pack)) {
        std::string skeleton = entry.path().stem();
        if (!skeleton.ends_with("_skeleton"))
            continue;
        // The stem "AnimBoss_0_skeleton" becomes "AnimBoss_0"; build adds the ending again.
        skeleton.erase(skeleton.rfind('_'));
        // Role keeps bare pointers, so these strings must live until build returns.
        const auto puppet = build({pack.c_str(), skeleton.c_str(), name.c_str(), move});
        if (!puppet)
            continue;
        ASSERT_TRUE(puppet->hasAnimation(move)) << name << " has no move \"" << move << '"';
        // Added before film puts the puppet on the same layer, so it lies behind it.
        systemManager.screensLayer()->add(std::make_shared<Quad>(WIDTH, HEIGHT, 0x8d5a86));
        const Bytes png = film(puppet, *puppet, name, move).toPng();
        // Binary mode keeps the bytes of the picture unchanged, and the temporary stream closes
        // the file at the end of this statement.
        std::ofstream(file, std::ios::binary)
            .write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
        return;
    }
    // Reached only when no skeleton of the pack could build the puppet; the reported lines are
    // added to help find out why.
    FAIL() << "content/packs/" << pack << " has no puppet \"" << name
           << "\"; refused: " << testing::PrintToString(reported.lines);
}
