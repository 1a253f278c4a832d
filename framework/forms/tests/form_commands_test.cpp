/*
 * Exercises the commands that a form offers through shortcuts, window messages and its window
 * menu. FormCommands opens small forms, and its helpers list the window menu or choose an entry
 * from it as a user would. Effects are observed from outside: in the messages the host receives,
 * in calls to libraries that OfferedLibrary replaces with lambdas, in database rows and in files.
 * Rights and company settings decide which commands exist, so the tests usually set them before
 * they open a form. The last tests write a form's contents to a text file and need registry
 * settings that are in place before the session starts.
 */
#include "framework/forms/tests/base_form_fixture.h"

#include <QApplication>
#include <QContextMenuEvent>
#include <QDir>
#include <QMenu>

#include "framework/controls/zfd_shape.h"
#include "framework/forms/form_tools.h"
#include "framework/forms/form_voucher.h"
#include "framework/forms/zelvar_form_navigator.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/grids/str_grid.h"
#include "platform/controls/clipboard.h"
#include "platform/controls/menu.h"
#include "platform/services/command_line.h"
#include "platform/services/folders.h"
#include "platform/services/settings_registry.h"
#include "platform/data/data_source.h"
#include "platform/services/text_file.h"
#include "framework/forms/form_test_file.h"
#include "framework/reports/zelvar_spread_sheet.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A form that implements IIntegration can be linked to accounting vouchers. The voucher tests
// compare it with a plain TTestForm, which is not offered the command.
class TTransferForm : public TTestForm, public IIntegration {
public:
    using TTestForm::TTestForm;
    QString DoGetEntRefKey() override { return key; }
    // The apostrophe has to be escaped in SQL, and the % matches any ending, so this key finds a
    // voucher stored under BORDRO'2025-1.
    QString key = u"BORDRO'2025%"_s;
};

class FormCommands : public BaseForm {
protected:
    // The major version must be set before a form opens. It also appears in the folder name 9_0_0
    // of the test files.
    FormCommands() { company_->OnayliVer().SetMajor(9); }

    // Returns the command numbers in menu order, so comparing two results also detects a command
    // that moved or was added twice.
    static std::vector<int> Commands(TForm& form) {
        std::vector<int> commands;
        for (const TMenuItem* item : form.WindowMenu().Items()->Items())
            if (!item->IsSeparator()) commands.push_back(int(item->Tag));
        return commands;
    }
    // Chooses a command as the user does, in the menu that Alt+Space opens.
    static void Choose(const QString& caption) {
        Press("Alt+Space");
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        // A failed assertion leaves just this helper, and the calling test goes on.
        ASSERT_TRUE(menu);
        menu->grab().save(u"build/pictures/window_menu.png"_s);
        // The actions are copied first, then the menu is closed, and the chosen action is
        // triggered last. A command that opens a modal form thus does not run beneath an open
        // popup.
        const QList<QAction*> actions = menu->actions();
        menu->close();
        const auto found = std::ranges::find(actions, caption, &QAction::text);
        ASSERT_NE(found, actions.end()) << caption.toStdString();
        (*found)->trigger();
        Settle();
    }
};

}  // namespace

TEST_F(FormCommands, KeysReachTheHost) {
    using Heard = RecordingHost::Heard;
    TTestForm* form = Open([](TBasisZelForm& made) { Add<TEdit>(made); });
    // A row pairs a key with the messages that the host must receive, each as a message number and
    // two parameters. Alt+7 passes on the character of its digit, and Shift+F4 sends nothing
    // although F4 alone does.
    const std::pair<const char*, std::vector<Heard>> cases[] = {
        {"Ctrl+Alt+M", {{HostMessage::HostKeys, 0, 0}}},
        {"Alt+7", {{HostMessage::HostKeys, 2, '7'}}},
        {"Ctrl+Left", {{HostMessage::HostShortCut, 1, 0}}},
        {"F4", {{HostMessage::HostShortCut, 0, 0}}},
        {"Shift+F4", {}},
    };
    for (const auto& [keys, heard] : cases) {
        host_.Messages.clear();
        Press(keys);
        EXPECT_EQ(host_.Messages, heard) << keys;
    }
    Press("Ctrl+Shift+Left");
    // How many messages arrive is left open. The check for a non-empty list is needed because
    // Each() also holds for an empty one.
    EXPECT_THAT(host_.TakeNumbers(),
                testing::AllOf(testing::Not(IsEmpty()), testing::Each(HostMessage::CtrlShiftHeld)));
    // A form with this name keeps F4 for itself, so the host must hear nothing.
    form->SetName(u"FrmKarekodBarkod"_s);
    Press("F4");
    EXPECT_THAT(host_.Messages, IsEmpty());
}

TEST_F(FormCommands, EnterMovesTheFocusAndEscapeClosesTheListBeforeTheForm) {
    TEdit* edit;
    TComboBox* combo;
    TMemo* memo;
    TTestForm* form = Open([&](TBasisZelForm& made) {
        edit = Add<TEdit>(made);
        combo = Add<TComboBox>(made);
        combo->Items()->Add(u"Aylık"_s);
        memo = Add<TMemo>(made);
    });
    // Set after the form is open, so the form has to look at it when the key is pressed. Return
    // then moves on to the combo box and does not reach the edit's OnKeyPress, which has seen just
    // "7".
    company_->SetEnterSupport(u'E');
    SetProgramParameter(u"GENEL"_s, u"ENTER_UYARI_SESI_KAPANSIN"_s);
    QString reached;
    edit->OnKeyPress = [&](TObject*, QChar& key) { reached += key; };
    Type(u"7"_s);
    Press("Return");
    EXPECT_EQ(reached, u"7");
    EXPECT_EQ(form->ActiveControl(), combo);

    combo->SetDroppedDown(true);
    // The first Escape is used up by the open list. Escape closes the form when no list is dropped
    // down, as at the end of the test.
    Press("Escape");
    EXPECT_FALSE(combo->DroppedDown());
    form->BringToFront();  // without a screen, the form does not get the focus back by itself
    Settle();
    memo->SetFocus();
    Type(u"bir"_s);
    // In a memo Return keeps its usual meaning and starts a new line, which gives two lines
    // instead of a change of focus.
    Press("Return");
    Type(u"iki"_s);
    EXPECT_EQ(memo->Lines()->Count(), 2);
    Press("Escape");
    EXPECT_THAT(module_->OpenFormList(), IsEmpty());
}

TEST_F(FormCommands, MessagesRunClipboardCommands) {
    TEdit* edit;
    TTestForm* form = Open([&](TBasisZelForm& made) { edit = Add<TEdit>(made); });
    // Sends the command to the form, not to the edit, so the form has to find the focused control
    // itself.
    const auto run = [&](ClipboardCommand command) { form->Perform(FormMessage::Clipboard, int(command)); };
    Type(u"Çağrı"_s);
    // The test selects nothing, yet Cut must take the whole text. Two pastes then double it, and
    // Undo takes back the second paste alone.
    run(ClipboardCommand::Cut);
    EXPECT_EQ(edit->Text(), u"");
    run(ClipboardCommand::Paste);
    run(ClipboardCommand::Paste);
    EXPECT_EQ(edit->Text(), u"ÇağrıÇağrı");
    run(ClipboardCommand::Undo);
    EXPECT_EQ(edit->Text(), u"Çağrı");
}

TEST_F(FormCommands, WindowMenuHidesTheNavigatorAndPicksACurrency) {
    TEdit* edit;
    // Shared by both openings. It also points "edit" at the new form's control, since the old one
    // goes away with its form.
    const auto fill = [&](TBasisZelForm& made) {
        edit = Add<TEdit>(made);
        made.SetEnableDbNavigationMenu(true);
    };
    TTestForm* form = Open(fill);
    // Answers the currency list that the menu command opens: one step down and Return pick the
    // entry whose code, 2, lands in the edit.
    user_.Form([](TForm&) {
        Press("Down");
        Press("Return");
    });
    Choose(u"Döviz Rehberi"_s);
    EXPECT_EQ(edit->Text(), u"2");

    Choose(u"Kayıt Araç Çubuğu"_s);
    EXPECT_FALSE(form->IsNavigatorVisible());
    // Hiding the bar is a setting that outlives the form, so a newly opened form starts without it
    // until the command is chosen again.
    form->Close();
    Settle();
    form = Open(fill);
    EXPECT_FALSE(form->IsNavigatorVisible());
    Choose(u"Kayıt Araç Çubuğu"_s);
    EXPECT_TRUE(form->IsNavigatorVisible());

    const auto commands = Commands(*form);
    // Showing a form a second time must not append its commands to the window menu again.
    form->Hide();
    form->Show();
    Settle();
    EXPECT_EQ(Commands(*form), commands);
}

TEST_F(FormCommands, NavigatorBarShowsWindowCommandsWhenTheFormHasAPopupMenu) {
    const TTestForm* form = Open([](TBasisZelForm& made) {
        Add<TEdit>(made);
        // The form has a popup menu of its own, and a right click on the bar must still bring up
        // the window commands.
        made.SetPopupMenu(new TPopupMenu(&made));
        made.SetEnableDbNavigationMenu(true);
    });
    QWidget* const bar = form->FormNavigator()->Widget();
    const QPoint corner(1, 1);
    QContextMenuEvent click(QContextMenuEvent::Mouse, corner, bar->mapToGlobal(corner));
    // sendEvent() delivers the event before it returns, so the popup can be looked up directly
    // afterwards.
    QApplication::sendEvent(bar, &click);
    auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    EXPECT_THAT(menu->actions(), testing::Contains(testing::Property(&QAction::text, u"Döviz Rehberi"_s)));
    menu->close();
}

TEST_F(FormCommands, OnlyAdministratorsDesignSecurityRulesAndScripts) {
    QStringList called;
    OfferedLibrary designer(u"ZorpDB.DLL"_s), scripts(u"ZelScript.DLL"_s), code(u"Palvine.dll"_s);
    // Notes the call as "design" or "apply" followed by module/program. The parameters arrive the
    // other way round, program before module.
    designer.Export<void(DataGlobal, TForm*, bool, QString, int, int, int, TZFDShape*)>(
        "OpenDesigner", [&](DataGlobal, TForm*, bool design, QString, int, int program, int module, TZFDShape*) {
            called += u"%1 %2/%3"_s.arg(design ? u"design"_s : u"apply"_s).arg(module).arg(program);
        });
    // The 7 stands for the running script engine. The form has to keep it and hand it back on
    // closing, which is recorded as "remove 7".
    scripts.Export<int(DataGlobal, IZelvarDataBridge*)>("SetRunTimeScriptEngine", [](auto...) { return 7; });
    scripts.Export<void(DataGlobal, int)>("RemoveRunTimeScriptEngine",
                                          [&](DataGlobal, int engine) { called += u"remove %1"_s.arg(engine); });
    scripts.Export<bool(DataGlobal, IZelvarDataBridge*)>("OpenScriptDesigner", [&](auto...) {
        called += u"scripts"_s;
        return true;
    });
    code.Export<void(DataGlobal, IZelvarDataBridge*, TComponent*)>("OpenRuntime",
                                                                   [&](auto...) { called += u"code"_s; });
    company_->SetZFDVarMi(true);
    company_->SetScriptSystemEnabled(true);

    company_->SetAdminMi(false);
    TTestForm* form = Open([](TBasisZelForm& made) { Add<TEdit>(made); });
    EXPECT_THAT(Commands(*form), testing::Each(testing::Not(testing::AnyOf(wcSecurity, wcScriptDesigner))));
    // Leaving the commands out of the menu is not enough: the same numbers sent directly as system
    // commands must be ignored for this user too.
    form->Perform(WM_SYSCOMMAND, wcSecurity);
    form->Perform(WM_SYSCOMMAND, wcScriptDesigner);
    Press("Ctrl+J");
    Press("Escape");
    // A user without administrator rights gets the rules applied on opening, and Ctrl+J still
    // starts the code library. exchange() also empties the list for the second half.
    EXPECT_THAT(std::exchange(called, {}), ElementsAre(u"apply 301/22"_s, u"code"_s, u"remove 7"_s));

    company_->SetAdminMi(true);
    Open();
    Choose(u"Form Bazında Güvenlik"_s);
    Choose(u"Script Tasarımı"_s);
    Press("Escape");
    // For the administrator the rules are not applied on opening. The designer is called when the
    // command is chosen.
    EXPECT_THAT(called, ElementsAre(u"design 301/22"_s, u"scripts"_s, u"remove 7"_s));
}

TEST_F(FormCommands, DeletingARecordWithAVoucherNeedsTheRightToChangeVouchers) {
    // The doubled apostrophe is SQL for a single one, so the stored key is BORDRO'2025-1, which
    // the form's key BORDRO'2025% matches.
    company_.Database.Driver().Execute(
        u"INSERT INTO TBLMUHFIS (YIL_KODU,AY_KODU,FISNO,SIRA,TARIH,ENTEGREFKEY) VALUES "
        "(2025,1,'0009',1,'2025-01-31','BORDRO''2025-1')"_s);
    company_->SetMuhEnteg(true);
    company_->SetTblWhrFNValue(u"01"_s);
    auto* form = Open<TTransferForm>([](TBasisZelForm& opened) { Add<TEdit>(opened); });
    auto* query = new TXQuery(form);
    query->RightChecking = false;
    query->AfterOpenOpr = aoFirst;
    query->TableName = u"PERKOD2"_s;
    query->MasterFields()->Add(u"GRUP_KOD"_s);
    query->RecSQL(u"SELECT * FROM PERKOD2"_s);
    TDataSource source;
    source.SetDataSet(query);
    module_->SetDS(&source);
    // Counts in the database, not in the open query, so a row disappears from the count once it
    // has really been deleted.
    const auto rows = [&] { return company_.Database.Value(u"SELECT COUNT(*) FROM PERKOD2"_s).ToInt(); };

    company_->SetAdminMi(false);
    // True means that the record is locked for this user because a voucher exists. F7 therefore
    // leaves both rows, while an administrator who answers Yes deletes one.
    EXPECT_TRUE(CheckFormVoucherLock(*form));
    Answers user;
    Press("F7");
    EXPECT_EQ(rows(), 2);
    company_->SetAdminMi(true);
    user.Box(mrYes);
    Press("F7");
    EXPECT_EQ(rows(), 1);
    // "source" is a local variable, so the module has to let go of it before the test returns.
    module_->ResetDS();
}

TEST_F(FormCommands, TheLatestVoucherOfTheRecordIsOpened) {
    QStringList opened;
    OfferedLibrary bridge(u"ZelvarFormBridge.dll"_s);
    bridge.Export<void(DataGlobal, int, int, QString)>("DoExecuteZelvarForm",
                                                       [&](DataGlobal, int module, int program, QString values) {
                                                           opened += u"%1/%2 %3"_s.arg(module).arg(program).arg(values);
                                                       });
    // Voucher 0011 has the highest ISLEMSIRANO, 3, but its KAYITSEKLI is 'T' and it is passed
    // over. Vouchers 0004 and 0005 share the next value, 2, and the larger FISNO decides, so 0005
    // of month 2 is expected.
    company_.Database.Driver().Execute(
        u"INSERT INTO TBLMUHFIS (YIL_KODU,AY_KODU,FISNO,SIRA,TARIH,ENTEGREFKEY,ISLEMSIRANO,KAYITSEKLI) VALUES "
        "(2025,1,'0009',1,'2025-01-31','BORDRO''2025-1',1,'D'),(2025,2,'0004',1,'2025-02-28','BORDRO''2025-1',2,'D'),"
        "(2025,2,'0005',1,'2025-02-28','BORDRO''2025-1',2,'D'),(2025,3,'0011',1,'2025-03-31','BORDRO''2025-1',3,'T')"_s);
    company_->SetAdminMi(true);
    // The voucher command needs two things: accounting integration switched on and a form that
    // implements IIntegration. Here the first is absent, and two lines further down the second.
    EXPECT_THAT(Commands(*Open<TTransferForm>()), testing::Not(testing::Contains(wcVoucher)));
    company_->SetMuhEnteg(true);
    EXPECT_THAT(Commands(*Open()), testing::Not(testing::Contains(wcVoucher)));
    auto* form = Open<TTransferForm>();
    Choose(u"Yevmiye Fişi"_s);
    // The regular expression matcher works on std::string, hence the conversion. The pattern also
    // fixes the order of year, month and voucher number.
    EXPECT_THAT(opened, ElementsAre(testing::ResultOf([](const QString& text) { return text.toStdString(); },
                                                      testing::ContainsRegex("12/4 .*\"2025\".*\"2\".*\"0005\""))));
    // The key is read again when the command is chosen. No voucher has this one, so nothing more
    // is opened and the count stays at 1.
    form->key = u"YOK"_s;
    Choose(u"Yevmiye Fişi"_s);
    EXPECT_EQ(opened.size(), 1);
}

// Writes the settings before the session begins, because that is when it reads its root folder.
struct DeveloperInstallation {
    DeveloperInstallation() {
        suite.WriteText(u"KokDizin"_s, GetTempFolder());
        suite.WriteText(u"GelistirmeMusteriNo"_s, u"4711"_s);
    }
    // Clears the root folder again so that sessions of later tests do not start in the temporary
    // folder.
    ~DeveloperInstallation() { suite.WriteText(u"KokDizin"_s, {}); }
    RegistryKey suite = RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString());
};
// The order of the bases matters: the settings are written before FormCommands starts the company
// session and are cleared after it has ended.
class FormTestFile : private DeveloperInstallation, public FormCommands {};

TEST_F(FormTestFile, HoldsWhatAFormShows) {
    Open([](TBasisZelForm& made) {
        // The slashes become underscores in the file name, which keeps a caption such as this one
        // from leading out of the target folder.
        made.SetCaption(u"../Giriş/Çıkış"_s);
        Add<TLabel>(made, u"Adi_L"_s);
        Add<TEdit>(made, u"Adi"_s)->SetText(u"AYŞE"_s);
        // Neither the password edit nor the label may appear in the file, and the expected lines
        // contain neither.
        Add<TEdit>(made, u"Sifre"_s)->SetPasswordChar(u"*"_s);
        Add<TCheckListBox>(made, u"Subeler"_s)->Items()->Append({u"Merkez"_s, u"Depo"_s});
        Add<TStrGrid>(made, u"Liste"_s)->SetCells(1, 1, u"1001"_s);
    });
    // Matches the customer number that DeveloperInstallation wrote to the registry.
    company_->SetCustomerId(u"4711"_s);
    Press("Ctrl+Shift+F12");  // writes no file without the switch
    // The switch is given after the first key press, so the file that is read below comes from the
    // second.
    const GivenCommandLine switches({u"/CreateTestFile"_s});
    user_.Form([](TForm&) { Press("Return"); });
    Press("Ctrl+Shift+F12");
    const QDir folder(NativePath(company_->RootProgDir()) + u"/TestFiles/9_0_0"_s);
    const QString text = ReadTextFile(folder.filePath(u".._Giriş_Çıkış.txt"_s)).remove(QChar(0));
    EXPECT_THAT(text.split(u"\r\n"_s),
                ElementsAre(u"Class Adı\tKontol Adı\tDeger"_s, QString(108, u'-'), u"TCheckListBox\tSubeler\tMerkez"_s,
                            u"TEdit\tAdi\tAYŞE"_s, u""_s, u"TStrGrid\tListe\tGrid Data"_s, u"1001"_s, QString(93, u'-'),
                            u""_s));
}

TEST_F(FormTestFile, HoldsTheRowsOfAReport) {
    TTestForm* const form = Open([](TBasisZelForm& made) {
        made.SetCaption(u"Liste"_s);
        Worksheet& cells = Add<TF1Book_5>(made, u"RaporBook"_s)->ActiveSheet().Cells();
        // Cells of a row are joined by tabs, and 5.0 is written as "5", which gives the line
        // "AYŞE", tab, "5".
        cells.SetValue({0, 0}, u"AYŞE"_s);
        cells.SetValue({0, 1}, 5.0);
    });
    user_.Form([](TForm&) { Press("Return"); });
    // Called directly, so neither the shortcut nor the command line switch is involved. Report
    // data goes to a file of its own, named after the caption with "_Report" added.
    WriteTestFile(*form);
    const QString file = NativePath(company_->RootProgDir()) + u"/TestFiles/9_0_0/Liste_Report.txt"_s;
    // Skips the first three lines of the file and compares the two that describe the report.
    EXPECT_THAT(ReadTextFile(file).remove(QChar(0)).split(u"\r\n"_s).mid(3, 2),
                ElementsAre(u"TF1Book_5\tRaporBook\tRapor Data"_s, u"AYŞE\t5"_s));
}
