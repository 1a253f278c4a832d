/*
 * Checks the base form and its data module from the outside, through the messages a recording host
 * receives, the state of controls and the rows in the sample database. A typical test opens a
 * form, presses keys or calls a method, lets Settle deliver what is queued, and compares the
 * result. The host's record grows until it is taken or cleared, so counts depend on where a test
 * last emptied it. Answers in user_, libraries and host replies must be set up before the action
 * that needs them.
 */
#include "framework/forms/tests/base_form_fixture.h"

#include <QApplication>
#include <QKeyEvent>
#include <QTest>
#include <QWidget>

#include "framework/forms/zelvar_form_navigator.h"
#include "framework/data/xquery.h"
#include "framework/forms/desktop_settings.h"
#include "framework/forms/zel_form.h"
#include "framework/forms/zelvar_schedule_task.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "platform/controls/menu.h"
#include "platform/data/data_source.h"
#include "platform/data_controls/db_radio_group.h"
#include "platform/runtime/string_list.h"
#include "platform/script/script_control.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Differs from TTestForm just by the interface, so a different result in the scheduler test can
// come from nothing else.
class TPlannedForm : public TTestForm, public IZelvarScheduleTask {
    Q_OBJECT

public:
    using TTestForm::TTestForm;
};

}  // namespace

TEST_F(BaseForm, ReportsShowingAndClosingToTheHost) {
    auto* form = CreateComponent<TTestForm>();
    EXPECT_EQ(form->Owner(), module_.get());
    EXPECT_EQ(form->ZelMdlNo(), Module);
    EXPECT_EQ(form->ZelPrgNo(), 22);
    EXPECT_EQ(form->PopupParent(), &host_);
    EXPECT_THAT(module_->OpenFormList(), ElementsAre(form));
    Settle();
    // Before it is shown, the form causes a single message. Taking it here lets the list further
    // down begin with FormShown.
    EXPECT_THAT(host_.TakeNumbers(), ElementsAre(HostMessage::ActiveModule));

    form->OnClose = [](TObject*, TForm::TCloseAction& action) { action = TForm::caFree; };
    form->Show();
    Settle();
    EXPECT_TRUE(form->ZelFormIsReady());
    EXPECT_EQ(module_->GetActiveForm(), form);
    // Kept as a number because `form` dangles after it is closed. ObjectOf can still be asked
    // whether the object exists.
    const qint64 handle = HandleOf(form);
    EXPECT_THAT(host_.Messages, ElementsAre(RecordingHost::Heard{HostMessage::DesktopEvent, handle, FormShown},
                                            RecordingHost::Heard{HostMessage::DesktopEvent, handle, FormActivated},
                                            RecordingHost::Heard{HostMessage::ActiveModule, Module, module_->Handle()},
                                            RecordingHost::Heard{HostMessage::ActiveForm, Module, handle}));
    host_.Messages.clear();

    form->SetImportDataFlag(true);
    Press("Escape");
    EXPECT_TRUE(host_.Messages.empty()) << "it cannot be closed while data comes in";
    form->SetImportDataFlag(false);
    Press("Escape");
    EXPECT_FALSE(ObjectOf(qint32(handle)));
    // The record was cleared after showing, so these two events come from closing.
    EXPECT_EQ(host_.Count(HostMessage::DesktopEvent), 2);
    EXPECT_THAT(module_->OpenFormList(), IsEmpty());
    EXPECT_EQ(module_->GetActiveForm(), nullptr);
}

TEST_F(BaseForm, ModalFormReportsItsBeginAndEndToTheHost) {
    // ShowModal returns without destroying the form, so the test owns it.
    const std::unique_ptr<TTestForm> form(CreateComponent<TTestForm>());
    // Must be queued first, since ShowModal does not return until something sets ModalResult.
    user_.Form([](TForm& shown) { shown.ModalResult = mrOk; });
    EXPECT_EQ(form->ShowModal(), mrOk);
    std::vector<qint64> states;
    for (const auto& heard : host_.Messages)
        if (heard.message == HostMessage::ModalState) states.push_back(heard.wParam);
    // The host hears 0 when the modal state begins and 1 when it ends.
    EXPECT_THAT(states, ElementsAre(0, 1));
}

TEST_F(BaseForm, FindsComponentsByPath) {
    TTestForm* form = Open();
    auto* panel = new TPanel(form);
    panel->SetName(u"Ust"_s);
    // Owned by the panel, not by the form, which gives the search a path of two steps.
    auto* edit = new TEdit(panel);
    edit->SetName(u"SicilNo"_s);
    auto* button = new TButton(form);
    button->SetName(u"Kaydet"_s);
    button->SetCaption(u"&Kaydet"_s);
    EXPECT_EQ(form->GetComponentByNameEx(u"Ust.SicilNo"_s), edit);
    // Kaydet exists on the form, but an unknown first step must give null and not fall back to the
    // last name.
    EXPECT_EQ(form->GetComponentByNameEx(u"Yok.Kaydet"_s), nullptr);
    EXPECT_EQ(form->FindFormComponent(u"TTestForm"_s), form);
    // The edit is included although the panel owns it, so the list goes deeper than the form's own
    // components.
    EXPECT_THAT(form->GetComponents(), testing::IsSupersetOf<TComponent*>({button, edit, panel}));
    // The access key mark is removed and the class added. The edit has no caption and gives an
    // empty text.
    EXPECT_EQ(form->GetControlDisplayText(*button), u"Kaydet(TButton)");
    EXPECT_EQ(form->GetControlDisplayText(*edit), u"");
    form->SetCaption(u"Sicil"_s);
    EXPECT_EQ(form->GetData(12).ToText(), u"Sicil");
    EXPECT_EQ(form->FormData.GetData(u"zfduygulanacak"_s).ToBool(), true);
    // An unknown key throws, whereas an unknown component path gives null.
    EXPECT_THROW(form->FormData.GetData(u"Yok"_s), Exception);
}

TEST_F(BaseForm, GivesScriptsItsComponentsAndMenu) {
    TTestForm* form = Open();
    auto* edit = new TEdit(form);
    edit->SetName(u"SicilNo"_s);
    TScriptControl script;
    // The script knows the edit as Alan, while its Name property still gives the component's own
    // name.
    script.AddObject(u"Alan"_s, form->GetChildComponentDispatch(u"SicilNo"_s).ToObject());
    EXPECT_EQ(script.Eval(u"Alan.Name"_s).ToText(), u"SicilNo");
    EXPECT_TRUE(form->GetChildComponentDispatch(u"TTestForm"_s).ToObject());
    EXPECT_TRUE(form->GetChildComponentDispatch(u"Yok"_s).IsEmpty());
    // The second argument is a sample object whose class is compared; its contents do not matter.
    EXPECT_TRUE(form->InheritsFromClassOf(*edit, TEdit()));
    EXPECT_FALSE(form->InheritsFromClassOf(*edit, TLabel()));

    // Each line is a name, an equals sign and a caption. The items sit one level down, so
    // Item(0)->Item(1) is the second line.
    form->BuildCustomMenu(false, u"mnAvans=Avans ver\r\nmnZam=Zam yap\r\n"_s);
    ASSERT_TRUE(form->PopupMenu());
    EXPECT_EQ(form->PopupMenu()->Items()->Item(0)->Item(1)->Caption(), u"Zam yap");
    // With true the items exist and can be found by name, but the form gets no popup menu.
    form->BuildCustomMenu(true, u"mnAvans=Avans ver"_s);
    EXPECT_EQ(form->PopupMenu(), nullptr);
    EXPECT_TRUE(form->FindComponent(u"mnAvans"));
    // A blank text removes the items of the previous call.
    form->BuildCustomMenu(false, u" "_s);
    EXPECT_FALSE(form->FindComponent(u"mnAvans"));
    EXPECT_EQ(form->PopupMenu(), nullptr);
    // A menu that the form already has is extended, and removal takes away the added item but
    // leaves the menu itself.
    auto* own = new TPopupMenu(form);
    form->SetPopupMenu(own);
    form->BuildCustomMenu(false, u"mnAvans=Avans ver"_s);
    EXPECT_EQ(own->Items()->Count(), 1);
    form->RemoveCustomMenu();
    EXPECT_EQ(own->Items()->Count(), 0);
}

TEST_F(BaseForm, OnlySchedulableFormsSendTasksToTheHost) {
    TObject task;
    // This form lacks IZelvarScheduleTask, so the host must hear nothing.
    Open()->GenerateSchedulerTask(&task);
    EXPECT_EQ(host_.Count(HostMessage::ScheduledTask), 0);
    auto* form = CreateComponent<TPlannedForm>();
    form->OnClose = [](TObject*, TForm::TCloseAction& action) { action = TForm::caFree; };
    form->Show();
    Settle();
    const qint32 handle = HandleOf(form);
    company_->OnayliVer().SetMajor(9);
    company_->OnayliVer().SetRelease(27);
    form->GenerateSchedulerTask(&task);
    Settle();
    // The form stays open until the host answers 1 to the task. With that answer set below, the
    // same call closes and frees it.
    EXPECT_TRUE(ObjectOf(handle));
    host_.Answers[HostMessage::ScheduledTask] = 1;
    form->GenerateSchedulerTask(&task);
    Settle();
    EXPECT_FALSE(ObjectOf(handle));
}

TEST_F(BaseForm, KeysOpenTheToolsOfTheSharedLibrary) {
    QStringList called;
    // Offers functions under the library's name, so the keys can be tested without a real library
    // file. Each one notes its call, and the order is compared at the end.
    OfferedLibrary cards(u"Sorvik.DLL"_s);
    cards.Export<void(char16_t*, DataGlobal)>("ShowF2_Rehber", [&](char16_t* buffer, DataGlobal) {
        called += u"F2"_s;
        // Copies 5 characters: the four digits and the terminating zero that the reader of the
        // buffer needs.
        std::copy_n(u"0007", 5, buffer);
    });
    cards.Export<void(DataGlobal, qint16, const char16_t*)>(
        "ShowCAltkodRehber",
        [&](DataGlobal, qint16, const char16_t* code) { called += u"altkod "_s + QString::fromUtf16(code); });
    cards.Export<void(DataGlobal, TObject*)>("ShowKarekodBarkod",
                                             [&](DataGlobal, TObject*) { called += u"karekod"_s; });
    company_->OnayliVer().SetMajor(9);
    company_.Database.Driver().Execute(u"INSERT INTO REFERANS VALUES ('MERKEZ','Merkez')"_s);

    auto* form = CreateComponent<TZelForm>();
    auto* edit = new TEdit(form);
    edit->SetParent(form);
    form->Show();
    Settle();
    edit->SetFocus();
    Press("F2");
    EXPECT_EQ(edit->Text(), u"0007");
    EXPECT_EQ(ThreadLastValue, u"0007");
    // The spaces must be trimmed both in the edit and in the code passed to the library, which
    // arrives as "77".
    edit->SetText(u" 77 "_s);
    Press("Ctrl+B");
    EXPECT_EQ(edit->Text(), u"77");
    Press("Ctrl+Alt+K");
    EXPECT_THAT(called, ElementsAre(u"F2"_s, u"altkod 77"_s, u"karekod"_s));
    // Return accepts the line selected in the window that Ctrl+R opens, and the code of the row
    // added above ends up in IntegrationRefCode.
    user_.Form([](TForm&) { Press("Return"); });
    Press("Ctrl+R");
    EXPECT_EQ(IntegrationRefCode, u"MERKEZ");

    // The keyboard layout is recognised by the position of the key.
    const auto search = [&](int key, quint32 place) {
        host_.Messages.clear();
        // The release follows without modifiers, so no key counts as held in the next round.
        for (const auto& [type, held] : {std::pair(QEvent::KeyPress, Qt::ControlModifier | Qt::AltModifier),
                                         std::pair(QEvent::KeyRelease, Qt::KeyboardModifiers())}) {
            QKeyEvent event(type, key, held, place, 0, 0);
            // Marks the event as coming from the window system, like a real key press.
            QSpontaneKeyEvent::setSpontaneous(&event);
            qApp->notify(QApplication::focusWidget(), &event);
        }
        Settle();
        return host_.Count(HostMessage::Search);
    };
    // F at place 24 or G at place 25 means the F layout, where Ctrl+Alt+G searches. F at place 41
    // or G at place 42 means the other layout, where Ctrl+Alt+F searches.
    EXPECT_EQ(search(Qt::Key_F, 24), 0) << "the Turkish F keyboard";
    EXPECT_EQ(search(Qt::Key_G, 25), 1);
    EXPECT_EQ(search(Qt::Key_F, 41), 1);
    EXPECT_EQ(search(Qt::Key_G, 42), 0);
}

TEST_F(BaseForm, ComponentsShowTheTextsNumberedByTheirTag) {
    TTestForm* form = Open();
    const auto add = [&]<class T>(T* component, int tag) {
        component->Tag = tag;
        return component;
    };
    // A tag is the number of the caption, and the next number is the hint: 1200 and 1201. A
    // negative tag takes the common texts and counts away from zero, so -16 has its hint at -17.
    auto* label = add(new TLabel(form), 1200);
    auto* common = add(new TLabel(form), -16);
    auto* combo = add(new TComboBox(form), 500);
    auto* group = add(new TDBRadioGroup(form), 700);
    auto* plain = new TLabel(form);
    plain->SetCaption(u"Kalır"_s);
    combo->Items()->Append({u"a"_s, u"b"_s, u"c"_s});
    group->Items()->Append({u"a"_s, u"b"_s});
    const auto text = [](int number) { return GetTextById(number, Module); };
    form->SetZelvarModul(Module);
    form->DilDegistir();
    EXPECT_EQ(label->Caption(), text(1200));
    EXPECT_EQ(label->Hint, text(1201));
    EXPECT_EQ(common->Caption(), GetIdText(-16));
    EXPECT_EQ(common->Hint, GetIdText(-17).remove(u'&'));
    // Items start two after the tag. A combo box counts by one, 502 to 504, and a radio group by
    // two, 702 and 704.
    EXPECT_THAT(combo->Items()->ToList(), ElementsAre(text(502), text(503), text(504)));
    EXPECT_THAT(group->Items()->ToList(), ElementsAre(text(702), text(704)));
    // Without a tag the caption stays as it was.
    EXPECT_EQ(plain->Caption(), u"Kalır");
}

TEST_F(BaseForm, ColoursTheCaptionOfTheFocusedControl) {
    TTestForm* form = Open();
    const auto add = [&]<class T>(T* control, const QString& name) {
        control->SetName(name);
        control->SetParent(form);
        return control;
    };
    // Names link a control to its label: Adi_L belongs to Adi, and also to Adi__2, because the
    // part from the double underscore is ignored. A check box has a caption of its own and is
    // coloured itself.
    auto* label = add(new TLabel(form), u"Adi_L"_s);
    auto* name = add(new TEdit(form), u"Adi"_s);
    auto* copy = add(new TEdit(form), u"Adi__2"_s);
    auto* retired = add(new TCheckBox(form), u"Emekli"_s);
    const auto isMarked = [&](const TControl* control) { return control->Font()->Color() == company_->FocusColor(); };
    name->SetFocus();
    EXPECT_TRUE(isMarked(label));
    copy->SetFocus();
    EXPECT_TRUE(isMarked(label));
    retired->SetFocus();
    EXPECT_FALSE(isMarked(label));
    EXPECT_TRUE(isMarked(retired));
    name->SetFocus();
    EXPECT_FALSE(isMarked(retired));
    name->SetText(u"12"_s);
    Press("Ctrl+Return");
    // Ctrl+Return fills the number with zeros on the left, here from 2 to 5 digits.
    EXPECT_EQ(name->Text(), u"00012");
}

TEST_F(BaseForm, NavigatorButtonsFollowTheStateOfTheQuery) {
    TTestForm* form = Open();
    auto* top = new TPanel(form);
    top->SetAlign(TControl::alTop);
    top->SetLayout(TWinControl::TLayout::rows);
    top->SetParent(form);
    auto* edit = new TEdit(form);
    edit->SetParent(top);
    edit->SetFocus();
    auto* query = new TXQuery(form);
    query->RightChecking = false;
    query->AfterOpenOpr = aoFirst;
    query->TableName = u"SICIL"_s;
    query->MasterFields()->Add(u"ISYERI"_s);
    query->MasterFields()->Add(u"SICILNO"_s);
    query->RecSQL(u"SELECT * FROM SICIL"_s);
    TDataSource source;
    source.SetDataSet(query);
    module_->SetDS(&source);
    // The states are right at once, while the messages to the host are counted after Settle.
    EXPECT_EQ(EnabledButtons(), u"11111100");
    Settle();
    EXPECT_EQ(host_.Count(HostMessage::NavigatorState), 10);
    EXPECT_TRUE(form->FormNavigator()->ToolBtnFirst->Showing());
    EXPECT_TRUE(form->FormNavigator()->ToolBtnDelete->Enabled());
    EXPECT_FALSE(form->FormNavigator()->ToolBtnPost->Enabled());
    KeepPicture(*form, "navigator");

    const QString first = query->FieldByName(u"SICILNO")->AsString();
    Press("PgDown");
    EXPECT_NE(query->FieldByName(u"SICILNO")->AsString(), first);
    // A click reaches the module as a message with the button's handle, which is how the host
    // passes it on. Both this and PgDown must move the query and tell the form.
    module_->Perform(HostMessage::NavigatorClick, HandleOf(module_->GetButton(NavFirst)));
    EXPECT_EQ(query->FieldByName(u"SICILNO")->AsString(), first);
    EXPECT_THAT(form->told, ElementsAre(zdsNext, zdsFirst));

    Press("F8");
    module_->ZelButonSet();
    // After F8 the first six buttons are off and the last two on, the reverse of the state after
    // opening.
    EXPECT_EQ(EnabledButtons(), u"00000011");
    Press("F6");
    module_->ZelButonSetParam();
    EXPECT_EQ(EnabledButtons(), u"00000011") << "the last two stay as they were";

    delete query;
    // The module must forget a query that is destroyed while in use, or its next update would
    // reach a dead object.
    EXPECT_EQ(module_->GlobInQ(), nullptr);
    module_->ResetDS();
    EXPECT_EQ(EnabledButtons(), u"00000000");
    // This button is not among the eight in EnabledButtons and stays enabled without a data
    // source.
    EXPECT_TRUE(module_->GetButton(NavLastValue)->Enabled());
    // The module is no form, so the call has no effect. With a form, the eight flags set the
    // buttons in order, and 1, 0, 0, 1, 0, 0, 0, 1 reads as "10010001".
    module_->SetCustomDS(module_.get());
    EXPECT_FALSE(module_->IsCustomDsUsage()) << "no form";
    module_->SetCustomDS(form, {1, 0, 0, 1, 0, 0, 0, 1});
    EXPECT_EQ(EnabledButtons(), u"10010001");
}

TEST_F(BaseForm, DestroyingTheDataModuleDestroysItsForms) {
    // Handles are used because the pointers dangle once the module is gone. A second form is open
    // so that the module has more than one to destroy.
    const qint32 handle = HandleOf(Open());
    Open();
    EXPECT_TRUE(ObjectOf(handle));
    module_.reset();
    EXPECT_FALSE(ObjectOf(handle));
    EXPECT_EQ(TZelvarMainFormDispatcher::GetBasGFrm(nullptr), nullptr);
}

TEST_F(BaseForm, UserReportsAreListedFirstInTheReportMenu) {
    SqlDriver& database = company_.Database.Driver();
    database.Execute(u"INSERT INTO ZELVAR..RAPFORDATA (SIRANO,ACIKLAMA) VALUES (7,'Kıdem özeti')"_s);
    database.Execute(
        u"INSERT INTO RAPORTASLAK (INCKEYNO,RAPFORDATA_SIRANO,MODUL_NO,PROGRAM_NO,MODUL_RAPORUNA_EKLE,"
        "RAPORUNA_EKLENEN_MODULNO) VALUES (12,7,301,70,'E',301)"_s);
    // The rows above are in place before the module is created again, so that its report menu
    // includes them. The new module is made before reset destroys the old one.
    module_.reset(CreateComponent<TBasGFrmDM>(Module));
    TMenuItem* report = module_->StandartRaporlar_Mi->Item(0)->Item(0);
    // The name carries the template's key, module and program: 12, 301 and 70.
    EXPECT_EQ(report->Name(), u"S3RRAPOR12__301__70");
    EXPECT_EQ(report->Caption(), u"Kıdem özeti");
    EXPECT_THROW(report->Click(), EZelvarWarning) << "this host has no report library";

    QList<int> run;
    OfferedLibrary reports(u"Raporlar.dll"_s);
    reports.Export<void(DataGlobal, int)>("ExecuteZelvarSerbestReport", [&](DataGlobal, int key) { run.append(key); });
    // The click failed while the host had no library to give. With this answer it runs the report,
    // and the function receives key 12, the INCKEYNO of the row.
    host_.Answers[HostMessage::ReportLibrary] = LoadOutsideLibrary(u"Raporlar.dll"_s);
    report->Click();
    EXPECT_THAT(run, ElementsAre(12));
}

TEST_F(BaseForm, DesktopSettingsAreKeptForUserAndMachine) {
    company_->SetTblWhrFNValue(u"B"_s);
    EXPECT_TRUE(SaveDesktopSetting(u"Menü_ğ"_s, u"Şirket"_s, DesktopMenu));
    // Saving the same name again replaces the value. The blank text after it is refused and leaves
    // "İşlem" in place.
    EXPECT_TRUE(SaveDesktopSetting(u"Menü_ğ"_s, u"İşlem"_s, DesktopMenu));
    EXPECT_FALSE(SaveDesktopSetting(u"Menü_ğ"_s, u" "_s, DesktopMenu));
    EXPECT_TRUE(SaveDesktopSetting({}, u"Genel"_s, DesktopComPlugin));
    EXPECT_EQ(GetDesktopSettingItem(DesktopMenu, u"Menü_ğ"_s)->RegData, u"İşlem");
    // This kind of setting is kept under MACHINE and not under a user.
    EXPECT_EQ(GetDesktopSettingItem(DesktopComPlugin)->RegKey(), u"1\\0\\MACHINE\\DESKTOP_COMPLUGIN");
    // Four saves leave two rows, one for the menu and one for the plug-in.
    EXPECT_THAT(company_.Database.Rows(u"SELECT COUNT(*) FROM ZELVAR..ZELVARREGISTRY"_s), ElementsAre(u"2"_s));
}

#include "base_form_test.moc"
