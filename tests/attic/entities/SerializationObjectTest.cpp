/*
 * Checks how an object lists its fields by name to be read from and written to JSON, and how
 * clean-up is kept to a single run. Hooks take precedence over properties of the same name.
 */
#include "attic/entities/SerializationObject.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

TEST(SerializationObject, TakesHooksBeforePropertiesAndWritesOnlyWhatIsSet) {
    struct Cell : SerializationObject {
        Cell() {
            property("row", row);
            property("column", column);
            property("movable", movable);
            onDeserialize("movable", [this](const JsonReader& value) { movable = value.text() == "yes"; });
            onSerialize("place", [] { return "far"; });
            // The list holds back plain properties only: column is neither read nor written, while
            // movable still arrives through its hook.
            _skipList = {"column", "movable"};
        }
        int row = 0, column = 0;
        bool movable = false;
    } cell;
    // 2.7 is cut to 2 for the int, and the unknown "other" is ignored.
    const Json record = {{"row", 2.7}, {"column", 3}, {"movable", "yes"}, {"other", 1}};
    EXPECT_THAT(cell.modify(JsonReader(record, "cell")), testing::ElementsAre("movable", "row"));
    EXPECT_EQ(cell.serialize({"row", "column", "movable", "place", "other"}),
              (Json{{"row", 2}, {"movable", true}, {"place", "far"}}));
}

TEST(Destroyable, CleansUpOnceEvenWhenAskedWhileItDoes) {
    struct Thing : Destroyable {
        int cleanUps = 0;
        void destroyExt() override {
            EXPECT_FALSE(isDestroyed());
            ++cleanUps;
            // Asks again from inside the clean-up, while isDestroyed() is still false; that must
            // not start a second one.
            destroy();
        }
    } thing;
    thing.destroy();
    thing.destroy();
    EXPECT_TRUE(thing.isDestroyed() && thing.cleanUps == 1);
}
