#include <gtest/gtest.h>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/hash_library.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "tests/support/user.h"

namespace {

constexpr int UnusedSlot = 7;

// Returns class and message of the exception that the call raises.
template <class Call>
QString MessageOf(Call call) {
    try {
        call();
    } catch (const Exception& error) {
        return error.ClassName() + u": "_s + error.Message();
    }
    return {};
}

class Libraries : public testing::Test {
protected:
    std::unique_ptr<TBasisClass> session_ = CreateSession(npMirvalen);
};

}  // namespace

TEST_F(Libraries, ErrorNamesLibraryThatRaisedIt) {
    const QString path = u"/yok/Deneme.DLL"_s;
    const auto ask = [&] { return GetDllProc<int()>(UnusedSlot, path, "Ask"); };
    EXPECT_EQ(MessageOf(ask), u"EZelvarWarning: /yok/Deneme.DLL dosyası okunamadı ");

    OfferedLibrary library(u"Deneme.DLL"_s);
    EXPECT_FALSE(ask());

    const struct {
        std::function<int()> function;
        QString message;
    } cases[] = {
        {[]() -> int { RaiseWarning(u"Kayıt yok"_s); }, u"EZelvarWarning: Kayıt yok\r\nDLLName=/yok/Deneme.DLL"_s},
        {[]() -> int { throw EConvertError(u"'x'"_s); }, u"Exception: 'x'\r\nDLLName=/yok/Deneme.DLL"_s},
        {[]() -> int { Abort(); }, u"EAbort: Operation aborted"_s},
    };
    for (const auto& [function, message] : cases) {
        library.Export<int()>("Ask", function);
        EXPECT_EQ(MessageOf([&] { CallLibrary(LoadedLibraryInSlot(UnusedSlot), ask()); }), message);
    }
    FreeGeneralDll(UnusedSlot);
}

TEST_F(Libraries, LibraryIsUnloadedOnlyWhenItAgrees) {
    OfferedLibrary library(u"Deneme.DLL"_s);
    bool agrees = false;
    TBasisClass* receivedSession = nullptr;
    library.Export<bool()>("ZelvarDLLCanUnLoad", [&] { return agrees; });
    library.Export<void(DataGlobal)>("SeIDataGlobal",
                                     [&](DataGlobal global) { receivedSession = global->GetBasisClass(); });

    LibraryInSlot(UnusedSlot, u"Deneme.DLL"_s);
    FreeGeneralDll(UnusedSlot);
    EXPECT_NE(LoadedLibraryInSlot(UnusedSlot), 0);
    EXPECT_EQ(receivedSession, session_.get());
    agrees = true;
    FreeGeneralDll(UnusedSlot);
    EXPECT_EQ(LoadedLibraryInSlot(UnusedSlot), 0);
}

TEST_F(Libraries, OwnSlotReturnsThisLibrary) {
    SetCurrentGenelDLL(UnusedSlot);
    const auto isRightToLeft = GetDllProc<bool()>(UnusedSlot, u"/yok"_s, "IsZelvarAppRTL");
    SetCurrentGenelDLL(17);
    ASSERT_TRUE(isRightToLeft);
    EXPECT_FALSE(isRightToLeft());
}

TEST_F(Libraries, MessageBoxIsShownByHost) {
    Answers answers;
    answers.Box(mrYes).Box(mrNo).Box(mrOk);
    EXPECT_EQ(ShowMessageBox(u"Silinsin mi?"_s, ConfirmationMessage), 6);
    EXPECT_EQ(ShowMessageBox(u"Devam edilsin mi?"_s, QuestionMessage), 7);
    ShowMessageBox(u"Kaydedildi"_s, InformationMessage);
    EXPECT_EQ(answers.Shown, QStringList({u"Silinsin mi?"_s, u"Devam edilsin mi?"_s, u"Kaydedildi"_s}));
}

TEST_F(Libraries, MissingHostServiceGivesDefaultOrWarning) {
    const OfferedLibrary bareHost(u"PlumoDLL.DLL"_s);
    EXPECT_EQ(ShowMessageBox(u"Silinsin mi?"_s, ConfirmationMessage), -1);
    EXPECT_EQ(CallStrDateToStrFarsi(u"04.05.2023"_s), u"04.05.2023");
    EXPECT_FALSE(CallForeignDescription(nullptr, u"hata"_s));
    EXPECT_FALSE(CallShowRequestRight(301, 1));
    EXPECT_EQ(MessageOf([] { CallShowZelvarHelp({}, nullptr, 301, 1); }),
              u"EZelvarWarning: PlumoDLL.DLL dosyasından yardım sistemi fonksiyonu alınamadı");
    EXPECT_EQ(MessageOf([] { CallStrFarsiToDate({}); }),
              u"EZelvarWarning: Geçersiz "_s + GetPlumoDllPath() + u" uygulaması"_s);
}

TEST_F(Libraries, HashLibraryDerivesDatabasePassword) {
    TZelvarHashObj hash;
    const auto derive = [&] { return hash.DBPassWord(u"Ortak"_s, u"PERSONEL"_s, u"ANAHTAR"_s); };
    EXPECT_TRUE(MessageOf(derive).startsWith(u"Exception: ZelHash.DLL\r\n"_s));

    OfferedLibrary library(u"ZelHash.DLL"_s);
    EXPECT_EQ(MessageOf(derive), u"Exception: ZelHash.DLL\r\nZelvar hash fonksiyonu bulunamadi");
    library.Export<bool(quint8, const char16_t*, char16_t*)>("DoZelvarHash",
                                                             [](quint8 kind, const char16_t* input, char16_t* output) {
                                                                 output[0] = char16_t(u'0' + kind);
                                                                 output[1] = input[0];
                                                                 return input[0] != u'-';
                                                             });
    EXPECT_EQ(derive(), u"1P");
    EXPECT_EQ(hash.HashValue({}, u"metin"_s), u"0m");
    EXPECT_EQ(hash.HashValue({}, u"-"_s), QString());
}
