#include <gmock/gmock.h>

#include <QAccessible>
#include <QApplication>
#include <QMenu>
#include <QMenuBar>
#include <QPixmap>
#include <QWidget>

#include "framework/controls/dbn_edit.h"
#include "framework/controls/ui_accessible_control.h"
#include "framework/data/sql.h"
#include "framework/forms/host_messages.h"
#include "framework/controls/form_link.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/shell.h"
#include "framework/foundation/zdi_programs.h"
#include "host/desktop_form.h"
#include "host/host_library.h"
#include "host/host_session.h"
#include "module/shell/pchild_form.h"
#include "platform/controls/standard.h"
#include "platform/services/command_line.h"
#include "platform/services/settings_registry.h"
#include "platform/services/whole_file.h"
#include "tests/support/opened_documents.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"
#include "tests/support/user.h"

using testing::ElementsAre;

namespace {

class Desktop : public testing::Test {
protected:
    Desktop() : form_(CreateComponent<TDesktopForm>()) {
        OpenDatabase();
        session_.LogIn({ProposeLogin(ReadAccounts(), {})});
        form_->Show();
        form_->OpenModule(session_, u"libmodule.so"_s, 301);
        Settle();
    }
    ~Desktop() override { form_->CloseModule(); }

    QStringList ListedPrograms() {
        QStringList listed;
        for (int i = 0; i < form_->Programlar->Count(); ++i) listed += form_->Programlar->Item(i)->SubItem(0);
        return listed;
    }

    const TemporaryHome home_;
    Answers user_;
    const HostLibrary library_;
    HostSession session_;
    const std::unique_ptr<TDesktopForm> form_;
};

}  // namespace

TEST_F(Desktop, OpensProgramByTypedNameOrNumber) {
    KeepPicture(*form_, "desktop");
    EXPECT_GT(ListedPrograms().size(), 140);
    EXPECT_EQ(form_->Durum->Panels()->Item(0)->Text(), u"ÖRNEK GIDA SANAYİ A.Ş.");
    EXPECT_EQ(form_->Durum->Panels()->Item(1)->Text(), u"Dönem: 1/2025");

    Type(u"izin gir"_s);
    EXPECT_THAT(ListedPrograms(), ElementsAre(u"Personel İzin Girişi"_s));
    Press("Return");
    ASSERT_NE(Screen().ActiveForm(), form_.get());
    EXPECT_EQ(Screen().ActiveForm()->Caption(), u"Personel İzin Girişi");
    KeepPicture(*Screen().ActiveForm(), "desktop_program");
    Press("Escape");
    EXPECT_EQ(Screen().FormCount(), 1);

    form_->BringToFront();
    Settle();
    Press("Escape");
    // The difference payroll has a program of the same name. It comes first in the menu, but not in the search.
    Type(u"yatay b"_s);
    ASSERT_EQ(form_->Programlar->Count(), 2);
    EXPECT_EQ(form_->Programlar->Item(0)->Caption(), u"140");
    Press("Escape");
    Type(u"26"_s);
    EXPECT_THAT(ListedPrograms(), testing::Contains(u"Zorunlu Bireysel Emeklilik Tanımları"_s));
    Type(u"999"_s);
    EXPECT_THAT(ListedPrograms(), testing::IsEmpty());
    Press("Return");
    EXPECT_EQ(Screen().FormCount(), 1);
}

TEST_F(Desktop, ExactNumberComesFirstAndMenuListsOpenWindows) {
    Type(u"22"_s);
    Press("Return");
    TForm* const cards = Screen().ActiveForm();
    EXPECT_EQ(cards->ClassName(), u"TMirSabitForm");
    form_->RunProgram(24);
    Settle();
    const TMenuItem* const windows = form_->Menu()->Items()->Find(u"Pencereler");
    ASSERT_EQ(windows->Count(), 2);
    windows->Find(cards->Caption())->Click();
    Settle();
    EXPECT_EQ(Screen().ActiveForm(), cards);
}

TEST_F(Desktop, KeysTileTheWindows) {
    form_->RunProgram(3);
    Settle();
    const TForm* const back = Screen().ActiveForm();
    form_->RunProgram(9);
    Settle();
    const TForm* const front = Screen().ActiveForm();
    Press("Ctrl+D");
    EXPECT_EQ(back->Top(), front->Top());
    EXPECT_GT(back->Left(), front->Left());
    Press("Ctrl+E");
    EXPECT_EQ(back->Left(), front->Left());
    EXPECT_GT(back->Top(), front->Top());
}

TEST_F(Desktop, HelpKeyReportsThatHelpIsNotInstalled) {
    form_->RunProgram(9);
    Settle();
    user_.Box(mrOk);
    Press("F1");
    EXPECT_THAT(user_.Shown, ElementsAre(u"Bu program kurulu değil: Yardım"_s));
}

TEST_F(Desktop, ChangesTheCompanyAndRemembersIt) {
    form_->RunProgram(24);
    Settle();
    form_->Menu()->Items()->Find(u"İşyeri")->Item(1)->Click();
    Settle();
    EXPECT_EQ(form_->Durum->Panels()->Item(0)->Text(), u"ÖRNEK LOJİSTİK LTD. ŞTİ.");
    EXPECT_EQ(Screen().FormCount(), 1);
    EXPECT_EQ(ProposeLogin(ReadAccounts(), {}).company, u"02");
}

TEST_F(Desktop, OffersProgramsMadeForTheCompany) {
    RegistryKey::Create(RegistryRoot::Machine, GetZelFileRegistryKey());
    ExecuteSql(u"INSERT INTO ZDIBAGLANTI (ISLETME_KODU,ISYERI,ZDISIRKETADI,ORTAKBAG) VALUES (1,'02','ORNEK',1)"_s);
    ExecuteSql(
        u"INSERT INTO ZELVAR..ZDINESNELERI (PAKETNO,ZDISIRKET,PROGNO,NESNETIPI,NESNEKOD,BASLIK,KULLANILACAKMODNO) "
        "VALUES (5002,'ORNEK',24,'E','EKR1','Vardiya Ekranı',301), (5002,'ORNEK',25,'R','REH1','Vardiyalar',301), "
        "(5002,'ORNEK',26,'E','EKR2','',301)"_s);
    ExecuteSql(u"UPDATE TBLKULLANP SET ADMINMI='E'"_s);
    QStringList started;
    OfferedLibrary designer(u"ZorpDB.dll"_s);
    designer.Export<void(DataGlobal, TZDIProgramlari, int)>(
        "ZDINesneCagir", [&](DataGlobal, const TZDIProgramlari& program, int) { started += program.NesneKod; });
    EXPECT_FALSE(session_.Session().CheckZDI(true));
    form_->Menu()->Items()->Find(u"İşyeri")->Item(1)->Click();
    Settle();
    EXPECT_TRUE(session_.Session().CheckZDI(true));

    // The company's own program has the same number as one of the module's programs.
    TMenuItem& programs = *form_->Menu()->Items()->Find(u"ZDI Uygulamaları");
    ASSERT_EQ(programs.Count(), 2) << "a look-up isn't a program";
    EXPECT_EQ(programs.Item(1)->Caption(), u"EKR2") << "the code of a program without a title";
    programs.Item(0)->Click();
    EXPECT_THAT(started, ElementsAre(u"EKR1"_s));
    Type(u"vardiya e"_s);
    Press("Return");
    EXPECT_EQ(started.size(), 2);
    form_->RunProgram(24);
    EXPECT_EQ(started.size(), 2);
}

// Otherwise the clerk couldn't know which window's changes he is asked to discard.
TEST_F(Desktop, BringsWindowWithUnsavedInputToFrontBeforeAsking) {
    struct Onlooker : DialogAnswers {
        TModalResult MessageBox(const QString&, TApplication::TMessageButtons) override {
            front = QApplication::activeWindow();
            return mrNo;
        }
        bool Execute(TCommonDialog&) override { return false; }
        void ShowModal(TForm&) override {}
        const QWidget* front = nullptr;
    } onlooker;
    form_->RunProgram(22);
    Settle();
    const TForm* const cards = Screen().ActiveForm();
    Type(u"1001"_s);
    Press("Tab");
    Press("Tab");
    Type(u"X"_s);
    form_->RunProgram(9);
    Settle();
    EXPECT_FALSE(form_->CloseQuery());
    EXPECT_EQ(onlooker.front, cards->Widget());
}

// Until 2007 the menu had programs for refunds on receipts instead of those for the living allowance.
TEST_F(Desktop, UpdatesMenuAndPeriodWhenTheYearChanges) {
    const QStringList before = ListedPrograms();
    ExecuteSql(u"UPDATE TBLSIRKET SET SIMDIKIYIL=2007, SIMDIKIAY=5 WHERE ISYERI='01'"_s);
    form_->Perform(HostMessage::PeriodChanged);
    Settle();
    EXPECT_EQ(form_->Durum->Panels()->Item(1)->Text(), u"Dönem: 5/2007");
    EXPECT_NE(ListedPrograms(), before);
}

// The user's rights are checked for the program whose window is in front.
TEST_F(Desktop, SessionHasTheProgramOfTheFrontWindow) {
    form_->RunProgram(22);
    Settle();
    TForm* cards = Screen().ActiveForm();
    form_->RunProgram(24);
    Settle();
    EXPECT_EQ(session_.Session().Zelvar_Program(), 24);
    cards->BringToFront();
    Settle();
    EXPECT_EQ(session_.Session().Zelvar_Program(), 22);
}

TEST_F(Desktop, ChoosingEmployeeOfAnotherCompanyChangesTheCompany) {
    TXQuery query(nullptr);
    query.RecSQL(u"SELECT MAX(SICILNO) SICILNO FROM TBLSICIL WHERE ISYERI='02'"_s);
    const QString number = query.FieldByName(u"SICILNO")->AsString();
    const auto choose = [&](const QString& company) {
        user_.Form([&](TForm& chooser) {
            static_cast<TCustomEdit*>(chooser.FindComponent(u"Isyeri"))->SetText(company);
            static_cast<TCustomEdit*>(chooser.FindComponent(u"sicilno"))->SetText(number);
            Press("Return");
        });
        Press("Ctrl+F8");
    };
    form_->RunProgram(22);
    Settle();
    user_.Box(mrOk);
    choose(u"77"_s);
    EXPECT_TRUE(user_.Shown.value(0).startsWith(u"77 işyerinde çalışma yetkiniz yok."));
    EXPECT_EQ(session_.Session().IsYeri().trimmed(), u"01");

    choose(u"02"_s);
    EXPECT_EQ(session_.Session().IsYeri().trimmed(), u"02");
    EXPECT_EQ(form_->Durum->Panels()->Item(0)->Text(), u"ÖRNEK LOJİSTİK LTD. ŞTİ.");
    ASSERT_EQ(Screen().FormCount(), 2);
    const auto* cards = dynamic_cast<TPFormChild*>(Screen().ActiveForm());
    ASSERT_TRUE(cards);
    EXPECT_EQ(cards->ZelPrgNo(), 22);
    EXPECT_EQ(cards->SicilComp->Text(), number);
    Press("Tab");
    EXPECT_EQ(cards->SicilComp->Field()->DataSet()->FieldByName(u"ISYERI")->AsString().trimmed(), u"02");
    EXPECT_EQ(cards->SicilComp->Field()->AsString(), number);
    KeepPicture(*Screen().ActiveForm(), "desktop_other_company");
}

TEST_F(Desktop, KeysOpenLookupsAndSelectGrids) {
    form_->RunProgram(22);
    Settle();
    const auto* cards = static_cast<TPFormChild*>(Screen().ActiveForm());
    int lookedUp = 0;
    for (const char* key : {"Ctrl+F2", "Alt+Down"}) {
        user_.Form([&](TForm&) { ++lookedUp; });
        cards->SicilComp->SetFocus();
        Press(key);
    }
    EXPECT_EQ(lookedUp, 2);
    Press("Ctrl+Alt+K");
    Press("Ctrl+G");
    EXPECT_TRUE(cards->ActiveControl()->ClassName().contains(u"Grid"));
}

TEST_F(Desktop, OtherLibrariesCanOpenProgramsOfTheMenu) {
    Application().SetMainForm(form_.get());
    const LibraryHandle module = LoadOutsideLibrary(u"libmodule.so"_s);
    const QString programs = FindExport<QString()>(module, "GetActiveProgramList")();
    EXPECT_TRUE(programs.contains(u"\r\npersonelpuantaj__301__24=Personel Puantaj Bilgileri\r\n"));
    const auto open = FindExport<void(QString)>(module, "OpenModulProgram");
    open(u"personelpuantaj__301__24"_s);
    EXPECT_EQ(Screen().FormCount(), 2);
    EXPECT_THROW(open(u"Programlar"_s), EZelvarWarning);
    EXPECT_THROW(open(u"FarkTasarrufBirletirme1__301__118"_s), EZelvarWarning);
    Application().SetMainForm(nullptr);
}

TEST_F(Desktop, ShowsTheMenuOfTheModule) {
    const auto* bar = form_->Widget()->findChild<QMenuBar*>();
    QStringList captions;
    for (const QAction* action : bar->actions())
        if (action->isVisible()) captions += action->text();
    EXPECT_THAT(captions,
                ElementsAre(u"Kayıt"_s, u"İşlemler"_s, u"Raporlar"_s, u"İşyeri"_s, u"Görevler"_s, u"Pencereler"_s));
    QMenu* menu = bar->actions()[0]->menu();
    menu->popup(QPoint(0, 0));
    Settle();
    menu->grab().save(u"build/pictures/desktop_menu.png"_s);
    QMenu* inner = menu->actions()[0]->menu();
    inner->popup(QPoint(0, 0));
    Settle();
    inner->grab().save(u"build/pictures/desktop_menu_2.png"_s);
    inner->close();
    menu->close();
}

TEST_F(Desktop, LinkOpensItsRecordOrReportsMissingModule) {
    TZelFormLink link;
    link.ModulNo = 301;
    link.ProgramNo = 22;
    link.AddControl(u"sicil_no"_s, u"1003"_s);
    link.LinkExecute();
    Settle();
    EXPECT_THAT(dynamic_cast<TBasisZelForm&>(*Screen().ActiveForm()).GetLogKeyData(), ElementsAre(u"01"_s, u"1003"_s));

    link.ModulNo = 27;
    user_.Box(mrOk);
    link.LinkExecute();
    EXPECT_THAT(user_.Shown, ElementsAre(u"Bu program kurulu değil: Modül 27, program 22"_s));
}

TEST_F(Desktop, TestRobotCanFillTheFieldsOfAProgram) {
    const GivenCommandLine started({u"UIAUTOMATION"_s});
    TUIAccessibleControl::OfferToDesktop();
    form_->RunProgram(22);
    Settle();
    Type(u"1003"_s);
    Press("Tab");
    for (const auto& [name, value] : {std::pair{u"soyadi"_s, u"GÜNEŞLİ"_s}, {u"tahsili_cb"_s, u"L-Lise"_s}}) {
        const auto* const field = dynamic_cast<TWinControl*>(Screen().ActiveForm()->FindComponent(name));
        ASSERT_TRUE(field);
        QAccessibleInterface* const found = QAccessible::queryAccessibleInterface(field->Widget());
        EXPECT_TRUE(found->text(QAccessible::Name).startsWith(name));
        found->setText(QAccessible::Value, value);
    }
    Press("F5");
    EXPECT_EQ(ReadNumber(u"SELECT COUNT(*) FROM TBLSICIL WHERE SICILNO='1003' AND SOYADI='GÜNEŞLİ' AND TAHSILI='L'"_s),
              1);
}

TEST_F(Desktop, RecordCanBeLockedWithTheKeyboard) {
    form_->RunProgram(22);
    Settle();
    Type(u"1003"_s);
    Press("Tab");
    Press("F10");
    auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    const QList<QAction*> commands = menu->actions();
    menu->close();
    const auto lock = std::ranges::find(commands, u"Belge Kilitleme"_s, &QAction::text);
    ASSERT_NE(lock, commands.end());
    QString opened;
    user_.Form([&](TForm& window) { opened = window.Caption(); });
    (*lock)->trigger();
    Settle();
    EXPECT_EQ(opened, u"Belge Kilitleme Ayarları");
}

TEST_F(Desktop, CaptionMarksLockedEmployees) {
    ExecuteSql(u"INSERT INTO LOCKEDDATAMAS (MODUL_NO,PROGRAM_NO,KEYDATA,USERID) VALUES (301,22,'01#$$#1002',1)"_s);
    form_->RunProgram(22);
    Settle();
    const auto isMarked = [] { return Screen().ActiveForm()->Caption().endsWith(u"(Kilitli)"); };
    Type(u"1002"_s);
    Press("Tab");
    EXPECT_TRUE(isMarked());
    Press("PgDown");
    EXPECT_FALSE(isMarked());
    Press("PgUp");
    EXPECT_TRUE(isMarked());
}

TEST_F(Desktop, OpensDocumentsMeantForAWebDesktop) {
    const OpenedDocuments opened;
    const QString file = home_.FilePath(u"Bordro.pdf"_s), address = u"https://ornek.test/"_s;
    WriteWholeFile(file, "%PDF");
    Session().PrgParam()->AddPrgItem(u"INTERNAL_DESKTOP"_s, u"DESKTOP_WEB_STYLE"_s, {});
    OpenDocument({}, file);
    OpenUrl(address);
    EXPECT_THAT(opened.targets, ElementsAre(file, address));
}
