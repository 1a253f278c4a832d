/*
 * Tests what TZelExpEngine does with an exception: log it and show it, drop it, or offer the user
 * a request for the missing right. The fixture plays the host library, so questions and error
 * windows end up in lists, and the log is read back from its table.
 */
#include "framework/services/exception_engine.h"

#include <gtest/gtest.h>

#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "platform/controls/application.h"
#include "framework/services/tests/branch_session.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

namespace {

class Errors : public testing::Test {
protected:
    // The handlers keep `this` and read `answer_` at the time of the call, so a test can change
    // the answer after they are registered.
    Errors() {
        host_.Export<int(QString, QString, int, DataGlobal)>("ShowZelMesaj",
                                                             [this](QString, QString text, int, DataGlobal) {
                                                                 asked_.append(text);
                                                                 return answer_;
                                                             });
        host_.Export<bool(DataGlobal, int, int)>("ShowRequestRight", [this](DataGlobal, int, int program) {
            // The program number goes into the same list as the questions, so the list shows in
            // order what was asked and what was then requested.
            asked_.append(QString::number(program));
            return true;
        });
        host_.Export<void(DataGlobal, TObject*, TObject*, const Exception*)>(
            "ShowZelvarException",
            [this](DataGlobal, TObject*, TObject*, const Exception* error) { shown_.append(error->Message()); });
        company_->SetTblWhrFNValue(0);
        company_->SetZelvar_Modul(12);
        company_->SetZelvar_Program(266);
    }
    // Each row comes back as one text with its columns joined by `|`, such as `12|...|Bordro'da
    // hata`.
    QStringList Log() { return company_.Database.Rows(u"SELECT MODUL_NO, KUTUPHANE, MESAJ FROM ZELHATALOG"_s); }

    CompanySession<BranchSession> company_{{}, npProf};
    OfferedLibrary host_{u"PlumoDLL.DLL"_s};
    // 7 declines the offer of a request, 6 accepts it.
    int answer_ = 7;
    QStringList asked_;
    QStringList shown_;
    TZelExpEngine engine_;
};

}  // namespace

TEST_F(Errors, ErrorIsLoggedAndShownWithItsLibrary) {
    engine_.CatchException(nullptr, Exception(u"Bordro'da hata"_s));
    ASSERT_EQ(shown_.size(), 1);
    EXPECT_TRUE(shown_[0].startsWith(u"Bordro'da hata\r\n\r\nFile Path="_s + GetLibraryFileName()));
    ASSERT_EQ(Log().size(), 1);
    // The log keeps the bare message. The library stands in its own column, not in the text as in
    // the window.
    EXPECT_TRUE(Log()[0].startsWith(u"12|"_s) && Log()[0].endsWith(u"|Bordro'da hata"_s));

    // A DLLName line in the message names the library instead. The line is cut from the text and
    // its path is dropped: `C:\Ortak\zorpdb.dll` becomes `ZORPDB.DLL`.
    engine_.CatchException(nullptr, Exception(u"Rehber açılamadı\r\nDLLName=C:\\Ortak\\zorpdb.dll"_s, 1));
    EXPECT_EQ(shown_[1], u"Rehber açılamadı\r\n\r\nFile Name=ZORPDB.DLL");
    EXPECT_TRUE(Log()[1].contains(u"|ZORPDB.DLL|"_s));

    engine_.CatchException(nullptr, EAbort());
    EXPECT_EQ(shown_.size(), 2);
    engine_.CatchException(nullptr, EZelvarWarning(u"Şirket seçiniz"_s));
    EXPECT_TRUE(shown_[2].startsWith(u"Şirket seçiniz"_s));
    // Four exceptions leave three log rows: EAbort is neither shown nor logged, while a warning is
    // both.
    EXPECT_EQ(Log().size(), 3);
}

TEST_F(Errors, RefusedUserIsOfferedToRequestRight) {
    company_->SetAdminMi(false);
    const Exception refusal(u"Kayıt ekleme yetkiniz yok!#$$#"_s);
    engine_.CatchException(nullptr, refusal);
    // Without the request system a refusal is shown like other errors, with the marker removed.
    EXPECT_TRUE(shown_.at(0).startsWith(u"Kayıt ekleme yetkiniz yok!\r\n"_s));
    EXPECT_TRUE(asked_.isEmpty());

    company_->SetYetkiTalepSistemi(u'E');
    company_->OnayliVer().SetMajor(9);
    company_->OnayliVer().SetRelease(34);
    engine_.CatchException(nullptr, refusal);
    ASSERT_EQ(asked_.size(), 1);
    EXPECT_FALSE(asked_[0].contains(u"#$$#"_s));
    answer_ = 6;
    engine_.CatchException(nullptr, refusal);
    EXPECT_EQ(asked_.last(), u"266");
    // This is still the window from the first call: an offer takes the place of the error window,
    // whether the user accepts it or not.
    EXPECT_EQ(shown_.size(), 1);

    // The same characters inside a record's key don't mean a missing right.
    const QString key = u"SELECT 1 WHERE KEYDATA='01#$$#1001'\r\nSunucu yok."_s;
    engine_.CatchException(nullptr, Exception(key));
    // Here text follows the marker, so the message is shown unchanged. takeLast brings the list
    // back to one entry for the count at the end.
    EXPECT_TRUE(shown_.takeLast().startsWith(key));

    // Without a valid program there is no right to request, so the refusal is shown as an error
    // again.
    company_->SetZelvar_Program(-1);
    engine_.CatchException(nullptr, refusal);
    EXPECT_EQ(shown_.size(), 2);
}

TEST_F(Errors, ErrorDuringHandlingIsNotHandledAgain) {
    int handled = 0;
    // Counts the calls outside the engine. The count stays 1, so the nested call below doesn't
    // reach this handler while the first error is being handled.
    Application().OnException = [&](TObject* sender, const Exception& error) {
        ++handled;
        engine_.CatchException(sender, error);
    };
    host_.Export<void(DataGlobal, TObject*, TObject*, const Exception*)>(
        "ShowZelvarException",
        [](DataGlobal, TObject*, TObject*, const Exception* error) { Application().OnException(nullptr, *error); });
    Application().OnException(nullptr, Exception(u"x"_s));
    EXPECT_EQ(handled, 1);
    // The handler must be in place again once the error has been handled.
    EXPECT_TRUE(Application().OnException);
    // The handler refers to a local variable and the fixture, and the application object outlives
    // both, so it is removed here.
    Application().OnException = {};
}
