#include "platform/services/json.h"

#include <gtest/gtest.h>

#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"

TEST(Json, WritesTextAsTheSuiteDoes) {
    const Json record = {{"Z", u"Şube/1 \"😀\""_s}, {"A", 1.5}, {"B", {true, nullptr, 3}}};
    const QString text = JsonText(record);
    EXPECT_EQ(text, uR"({"Z":"\u015eube\/1 \"\ud83d\ude00\"","A":1.5,"B":[true,null,3]})");
    EXPECT_EQ(ParseJson(text), record);
}

TEST(Json, MissingMemberReturnsDefault) {
    const Json object = ParseJson(uR"({"Kod": "İş", "Sira": 7, "Bos": null})");
    EXPECT_EQ(JsonMember<QString>(object, "Kod"), u"İş");
    EXPECT_EQ(JsonMember<int>(object, "Sira"), 7);
    EXPECT_EQ(JsonMember<QString>(object, "Bos"), u"");
    EXPECT_EQ(JsonMember<int>(object, "Yok", -1), -1);
}

TEST(Json, ParserRefusesInvalidTexts) {
    for (const QStringView text : {u"", u"{", u"{'a':1}", u"{\"a\":1,}", u"{} x"})
        EXPECT_THROW(ParseJson(text), EConvertError);
}
