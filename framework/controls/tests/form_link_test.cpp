/*
 * Tests a link as data and as an action. The fixture builds a link to 30#13 with two controls,
 * which the tests write as JSON, read back, save to a file and execute. Executing calls the export
 * of a bridge library, unless a handler on the link swaps the link or does the work itself.
 */
#include "framework/controls/form_link.h"

#include <gtest/gtest.h>

#include <QFile>

#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

namespace {

class FormLink : public testing::Test {
protected:
    FormLink() {
        link_.ModulNo = 30;
        link_.ProgramNo = 13;
        link_.AddControl(u"ISYERI"_s, u"01"_s);
        // The letter, the slash and the quotes are each escaped in JSON, so this value exercises
        // the escaping wherever the link is written.
        link_.AddControl(u"SICILNO"_s, u"Ş/\"1\""_s);
    }

    CompanySession<> company_;
    TZelFormLink link_;
};

}  // namespace

TEST_F(FormLink, IsWrittenAsPlainJsonAndReadBack) {
    link_.AddControl(u"Tarih"_s, {}, u"Date"_s);
    const QString json = link_.ToJsonFull();
    EXPECT_EQ(json,
              uR"({"Modul":30,"Program":13,"Description":"","RaporHint":"","Controls":[)"
              uR"({"Value":"01","Name":"ISYERI","PropName":""},)"
              uR"({"Value":"\u015e\/\"1\"","Name":"SICILNO","PropName":""},)"
              uR"({"Value":" ","Name":"Tarih","PropName":"Date"}]})"_s);
    const auto read = TZelFormLink::Deserilize(json);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->ToJsonFull(), json);
    EXPECT_EQ(read->HashID(), link_.HashID());

    EXPECT_FALSE(TZelFormLink::Deserilize(u"{\"Modul\":30"_s));
    EXPECT_FALSE(TZelFormLink::Deserilize(u"[1]"_s));
    const auto bare = TZelFormLink::Deserilize(u"{}"_s);
    ASSERT_TRUE(bare);
    EXPECT_EQ(bare->ModulNo + bare->ProgramNo + bare->Count(), 0);
}

TEST_F(FormLink, IsSavedAsAFile) {
    const QString path = link_.Savetofile();
    QFile file(path);
    ASSERT_TRUE(path.endsWith(u"}.zelvarLnk") && file.open(QIODevice::ReadOnly));
    // Reading as Latin-1 loses nothing because the JSON escapes Ş. The file ends with a line break
    // that ToJsonFull does not give.
    EXPECT_EQ(QString::fromLatin1(file.readAll()), link_.ToJsonFull() + u"\r\n"_s);
    file.remove();
}

TEST_F(FormLink, OpensTheProgramWithItsControls) {
    OfferedLibrary bridge(u"ZelvarFormBridge.dll"_s);
    QStringList opened;
    bridge.Export<void(DataGlobal, int, int, QString)>(
        "DoExecuteZelvarForm", [&](DataGlobal, int module, int program, QString json) {
            opened.append(u"%1.%2 %3"_s.arg(module).arg(program).arg(json));
            throw EZelvarWarning(u"Yetkiniz yok"_s);  // already shown to the user, so LinkExecute ignores it
        });
    link_.LinkExecute();
    EXPECT_EQ(opened, QStringList{u"30.13 "_s + link_.ToJson()});

    TZelFormLink empty;
    EXPECT_TRUE(empty.isValid() && empty.isInitialLink());
    empty.LinkExecute();
    // The handler gets the pointer by reference and can put another link in its place. Here that
    // is the empty one, which opens nothing, so the count stays at one.
    link_.OnLinkBeforeExecute = [&](TZelFormLink*& link) { link = &empty; };
    link_.LinkExecute();
    EXPECT_EQ(opened.size(), 1);
    // Otherwise the handler would go on swapping in the empty link, which has no SelfExecute.
    link_.OnLinkBeforeExecute.Clear();
    link_.SelfExecute = [&](TZelFormLink* link) { opened.append(link->ToString()); };
    link_.LinkExecute();
    EXPECT_EQ(opened.last(), u"ISYERI=01\r\nSICILNO=Ş/\"1\"\r\n");
}
