/*
 * Checks what a download hands out and what it leaves in storage when servers fail, stay silent or
 * send the wrong thing. The fixture's load() makes one request for config.json and returns its
 * text; the storage stays the same within a test, so a later load can fall back on what an earlier
 * one stored. The last test does the same with many files at once.
 */
#include "TestResource.h"
#include "resource/URLUpdaterMultiThread.h"
#include "tools/TestServer.h"

struct Download : testing::Test, TestResource {
    // What comes of one download, after at most `seconds`.
    std::string load(const std::string& url, double seconds = 10) {
        // "nothing yet" means that the callback has not come, while "nothing" means that it came
        // without content.
        std::string text = "nothing yet";
        int calls = 0;
        URLUpdater updater;
        updater.fileSize = size;
        updater.checkFileCallback = [](ByteView content) { return content.text() != "refused"; };
        auto done = [&](const URLUpdater::Result& result) {
            calls++;
            text = result.content ? std::string(ByteView(*result.content).text()) : "nothing";
            isStored = result.isStored;
        };
        updater.loadAndUpdate(url, "config.json", done, embedded, 5);
        // A silent server never finishes its answer, so only the clock is moved here, without
        // settling.
        if (isServerSilent)
            clock.advance(seconds);
        else
            TestResource::load(seconds);
        // The callback must come once, or not at all if the time was too short.
        EXPECT_EQ(calls, text == "nothing yet" ? 0 : 1);
        return text;
    }

    TestServer server;
    std::optional<std::string> embedded;
    uint64_t size = 0;
    bool isStored = false, isServerSilent = false;
};

TEST_F(Download, StoresWhatItGetsAndFallsBackToIt) {
    server.answer("/good", {.body = "good"});
    server.answer("/refused", {.body = "refused"});
    embedded = "embedded";
    // Nothing is stored yet, so the refused answer leads to the embedded text; after the good
    // download the stored copy goes first.
    EXPECT_EQ(load(server.address("/refused")), "embedded");
    EXPECT_EQ(load(server.address("/good")), "good");
    EXPECT_TRUE(isStored);
    // The closed address comes last because it leaves the game offline, which the checks after the
    // loop rely on. With 0 seconds there is no time for pauses between tries.
    for (const std::string& url :
         {server.address("/refused"), server.address("/missing"), TestServer::closedAddress()}) {
        EXPECT_EQ(load(url, 0), "good") << url;
        EXPECT_FALSE(isStored);
    }
    EXPECT_FALSE(InternetChecker::isInternetAvailable());
    EXPECT_EQ(load(server.address("/good"), 0), "good") << "offline, at once";
}

TEST_F(Download, WaitsForASilentServerOnlyAsLongAsItMust) {
    const std::string silent = server.rude("", false);
    machine.storage.write("config.json", "stored");
    isServerSilent = true;
    // The two loads lie on both sides of the 5 seconds passed to loadAndUpdate(): at 4.5 it still
    // waits, at 5.5 it has taken the stored file.
    EXPECT_EQ(load(silent, 4.5), "nothing yet");
    EXPECT_EQ(load(silent, 5.5), "stored");
}

TEST_F(Download, TakesAFileOfTheWrongSizeAfterFiveMoreTriesButDoesNotTrustIt) {
    server.answer("/short", {.body = "short"});
    // The answer has five bytes and six are expected. The first request and five more make six,
    // then the text is handed out but not stored.
    size = 6;
    EXPECT_EQ(load(server.address("/short")), "short");
    EXPECT_EQ(server.requests().size(), 6u);
    EXPECT_FALSE(isStored);
}

TEST_F(Download, GivesUpWhatNobodyHas) {
    int alerts = 0;
    // The handler counts the alert and answers it with 0.
    machine.phone.setAlerts([&](const Alert&) { return alerts++, 0; });
    EXPECT_EQ(load(server.address("/missing")), "nothing");
    // A server that answers without having the file is asked three times and no alert appears;
    // only the address that cannot be reached leads to one.
    EXPECT_EQ(server.requests().size(), 3u);
    EXPECT_EQ(alerts, 0) << "the network is not to blame";
    EXPECT_EQ(load(TestServer::closedAddress()), "nothing");
    EXPECT_EQ(alerts, 1);
}

TEST_F(Download, HandsOutWhatAFullDiskCannotKeep) {
    machine.storage.pretendFreeSpace(0);
    server.answer("/good", {.body = "good"});
    EXPECT_EQ(load(server.address("/good")), "good");
    EXPECT_FALSE(isStored);
}

TEST_F(Download, OfJsonPrefersTheStoredCopyToALoginPage) {
    server.answer("/good", {.body = R"({"age": 1})"});
    server.answer("/page", {.body = "<html>"});
    URLUpdater updater;
    updater.isParseJSON = true;
    // The good copy has to be in storage before the second download needs it.
    updater.isAsyncWrite = false;
    std::vector<Json> results;
    for (const char* path : {"/good", "/page"}) {
        // Both downloads use the same local name, so the login page, which is no JSON, is replaced
        // by the copy from the first one.
        updater.loadAndUpdate(server.address(path), "en.json",
                              [&](const URLUpdater::Result& result) { results.push_back(*result.json); });
        TestResource::load();
    }
    EXPECT_EQ(results, std::vector<Json>(2, Json{{"age", 1}}));
    EXPECT_EQ(logged.count("Cannot parse URLUpdater result"), 1);
}

TEST_F(Download, OfManyFilesKeepsTheirOrder) {
    std::vector<URLUpdaterMultiThread::File> files;
    for (int i = 0; i < 8; i++) {
        std::string name = "/" + std::to_string(i);
        // File 3 gets no answer and has to fail in the midst of the others. The size 4 is the
        // length of "good".
        if (i != 3)
            server.answer(name, {.body = "good"});
        files.push_back({server.address(name), "files" + name, 4});
    }
    std::vector<bool> stored;
    std::vector<double> progress;
    URLUpdaterMultiThread downloads;
    const auto keep = [&](const URLUpdaterMultiThread::Results& results) {
        stored.clear();
        for (const URLUpdater::Result& result : results)
            stored.push_back(result.isStored);
    };
    downloads.loadAndUpdateArray(files, keep, [&](double ratio) { progress.push_back(ratio); });
    // Six of the eight files are under way at once and two wait for their turn.
    EXPECT_EQ(machine.http.running(), 6);
    TestResource::load(8);
    EXPECT_EQ(stored, (std::vector<bool>{true, true, true, false, true, true, true, true}));
    // Progress starts at 0 and takes a step of 1/8 for each file, including the one that failed.
    EXPECT_EQ(progress, (std::vector<double>{0, 1 / 8., 2 / 8., 3 / 8., 4 / 8., 5 / 8., 6 / 8., 7 / 8., 1}));

    // If the second batch never reported, stored would stay empty and the check below would fail.
    stored.clear();
    downloads.isAllOrNothing = true;
    downloads.loadAndUpdateArray({files[3], files[1]}, keep);
    TestResource::load(8);
    // The results follow the order of this request, file 3 and then file 1, not the order in which
    // the downloads end. The good file still counts as stored beside the failed one.
    EXPECT_EQ(stored, (std::vector<bool>{false, true}));
}
