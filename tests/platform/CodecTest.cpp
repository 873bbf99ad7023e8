/*
 * Checks the readers of packed data: Base64, digests, LZMA and zip archives. Each is given what it
 * should accept, compared with known results or packed here on the spot, and then input that is
 * cut, altered or claims false sizes. Refusals come back as an empty result, with the reason in a
 * problem string, while entries left out of an archive are reported as lines.
 */
#include "platform/basics/Codec.h"
#include "tools/TestArchive.h"
#include "tools/TestMachine.h"

#include <gtest/gtest.h>

namespace {

// Decoding stops at the first character outside the alphabet and keeps the whole bytes it has by
// then. "QU JD" stops after two characters, 12 bits, which hold one byte, "A". A lone "Q" has 6
// bits and gives nothing.
TEST(Base64, WritesTheStandardFormAndReadsUpToTheFirstStranger) {
    EXPECT_EQ(Base64Fast::encode(""), "");
    EXPECT_EQ(Base64Fast::encode("A"), "QQ==");
    EXPECT_EQ(Base64Fast::encode("AB"), "QUI=");
    EXPECT_EQ(Base64Fast::encode("ABC"), "QUJD");
    struct {
        const char *text, *decoded;
    } cases[] = {{"QQ==", "A"},        {"QQ", "A"}, {"QUI", "AB"}, {"QUJD", "ABC"},      {"QU JD", "A"},
                 {"QUJDQQ=B", "ABCA"}, {"Q", ""},   {"=QUJD", ""}, {"QUJD\nQUJD", "ABC"}};
    for (auto& [text, decoded] : cases)
        EXPECT_EQ(ByteView(Base64Fast::decode(text)).text(), decoded) << text;

    // Five million is not a multiple of three, so the long round trip also passes through a padded
    // end.
    Bytes all(5'000'000);
    for (size_t index = 0; index < all.size(); ++index)
        all[index] = static_cast<uint8_t>(index * 7 + index / 251);
    EXPECT_EQ(Base64Fast::decode(Base64Fast::encode(all)), all);
}

TEST(Digest, IsWhatOthersCompute) {
    EXPECT_EQ(md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(sha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
}

TEST(Lzma, UnpacksBothFormsAndRefusesTheRest) {
    std::string text;
    for (int line = 0; line < 20000; ++line)
        text += "level " + std::to_string(line * 31 % 977) + "\n";
    for (LzmaForm form : {LzmaForm::XZ, LzmaForm::LZMA}) {
        Bytes packed = packLzma(text, form);
        ASSERT_LT(packed.size(), text.size() / 2);
        EXPECT_EQ(ByteView(unpackLzma(packed).value()).text(), text);

        std::string problem;
        // The limit is one byte short of the text, the closest case that must still be refused.
        EXPECT_FALSE(unpackLzma(packed, &problem, text.size() - 1));
        EXPECT_EQ(problem, "unpacks to too much");
        packed.resize(packed.size() / 2);
        EXPECT_FALSE(unpackLzma(packed, &problem));
        EXPECT_EQ(problem, "is cut off");
    }
    // The size is known in archives of other makers, and the dictionary may claim to be huge.
    std::string known("\x5d\0\0\x80\0\x05\0\0\0\0\0\0\0", 13),
        huge("\x5d\xff\xff\xff\xff\x05\0\0\0\0\0\0\0", 13);
    Bytes hello = packLzma("hello", LzmaForm::LZMA);
    // The first 13 bytes of this form are its header. They are swapped for one that gives the
    // size, 5 for "hello", and the packed data behind them stays the same.
    known.append(ByteView(hello).text().substr(13));
    EXPECT_EQ(ByteView(unpackLzma(known).value_or(Bytes{})).text(), "hello");
    std::string problem;
    // The same data again, but the header asks for a dictionary of nearly 4 GB. It must be refused
    // for that claim alone.
    EXPECT_FALSE(unpackLzma(huge + known.substr(13), &problem));
    EXPECT_EQ(problem, "needs too much memory to unpack");
    for (std::string_view garbage :
         {"", "{\"levels\": []}", "no archive at all, but long enough to look like one"})
        EXPECT_FALSE(unpackLzma(garbage, &problem)) << garbage;
}

TEST(ZipArchive, HandsOutEntriesUnderNamesThatStayInside) {
    ReportedLines reported;
    // Of ten entries five stay. Backslashes become slashes, and "Pack/../c.txt" is allowed because
    // it resolves to a name still inside. The other five climb out, start at a root or a drive, or
    // are a symbolic link, which the mode 0120777 marks.
    auto archive = ZipArchive::open(zipOf({{"Pack/", ""},
                                           {"Pack/a.json", "{}"},
                                           {"Pack\\deep\\b.txt", "back"},
                                           {"Pack/../c.txt", "inside"},
                                           {"../d.txt", "out"},
                                           {"Pack/../../e.txt", "out"},
                                           {"/etc/f.txt", "out"},
                                           {"C:\\g.txt", "out"},
                                           {"Pack/link.txt", "/etc/passwd", 0120777},
                                           {"Жар-птица.png", "bird"}}),
                                    "Pack.zip")
                       .value();
    std::vector<std::string> names;
    for (int index = 0; index < archive.count(); ++index)
        names.push_back(archive.entry(index).name + "=" +
                        std::string(ByteView(archive.read(index).value()).text()));
    EXPECT_EQ(names, (std::vector<std::string>{"Pack=", "Pack/a.json={}", "Pack/deep/b.txt=back",
                                               "c.txt=inside", "Жар-птица.png=bird"}));
    // One line for each entry that was left out.
    EXPECT_EQ(reported.lines.size(), 5u);
}

TEST(ZipArchive, RefusesWhatWouldFillTheDiskOrIsBroken) {
    std::string problem;
    // Either entry alone would pass the limit of 5,000,000. Only their sum of 6,000,000 breaks it,
    // so sizes must be added up over the archive.
    Bytes bomb = zipOf({{"a", std::string(3'000'000, 'a')}, {"b", std::string(3'000'000, 'b')}});
    EXPECT_LT(bomb.size(), 20'000u);
    EXPECT_FALSE(ZipArchive::open(bomb, "bomb.zip", &problem, 5'000'000));
    EXPECT_NE(problem.find("bomb.zip: unpacks to more than"), std::string::npos);

    // An archive that lies about its sizes.
    Bytes liar = zipOf({{"a", std::string(3'000'000, 'a')}});
    // The first is 3,000,000 as a little-endian number, the second 16. The lengths are given
    // because the bytes contain zeros, at which a plain literal would end.
    std::string size("\xc0\xc6\x2d\0", 4), small("\x10\0\0\0", 4), text(ByteView(liar).text());
    // Ends because the new bytes do not contain the old ones, so each replacement leaves one place
    // fewer.
    for (size_t place; (place = text.find(size)) != std::string::npos;)
        text.replace(place, 4, small);
    // The lie may be noticed on opening or only on reading. Either way the problem has to name the
    // archive.
    if (auto archive = ZipArchive::open(ByteView(text).copy(), "liar.zip", &problem)) {
        EXPECT_FALSE(archive->read(0, &problem));
    }
    EXPECT_NE(problem.find("liar.zip: "), std::string::npos) << problem;

    // Cut off or with a wrong byte anywhere: an error, never a crash, never other content.
    Bytes good = zipOf({{"a.txt", "once upon a time there was a cat"}, {"b.txt", "and a mouse"}});
    for (size_t place = 0; place < good.size(); ++place) {
        Bytes cut(good.begin(), good.begin() + place), wrong = good;
        // Flipping bits with a value other than zero always changes the byte, so no round tests
        // the intact archive by accident.
        wrong[place] ^= 0x55;
        EXPECT_FALSE(ZipArchive::open(cut, "cut.zip", &problem));
        ReportedLines reported;
        auto archive = ZipArchive::open(wrong, "wrong.zip", &problem);
        // A wrong byte may spoil just one entry, and the other may still be read. Either text is
        // accepted at either index, since the count can shrink when an entry is dropped.
        for (int index = 0; archive && index < archive->count(); ++index)
            if (auto content = archive->read(index)) {
                EXPECT_TRUE(std::string(ByteView(*content).text()).starts_with("and a m") ||
                            std::string(ByteView(*content).text()).starts_with("once upon"))
                    << place;
            }
    }
}

}
