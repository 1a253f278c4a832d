/*
 * Drives the payroll module the way a person at the keyboard does and turns what happens into
 * gtest results. Do starts a program in the loaded library; its window arrives through ShowModal,
 * or is found as the active window afterwards. The step's text becomes the queue ahead_, which
 * Proceed empties one action at a time through Act. A dialog that an action opens runs Proceed on
 * the same queue, so it continues where the outer window stopped. Messages collect in messages_
 * until Do compares them with the step.
 */
#include "module/office/tests/clerk.h"

#include <gtest/gtest.h>

#include <QKeySequence>
#include <QPointer>
#include <QRegularExpression>

#include "framework/controls/zel_combo_box.h"
#include "framework/data/xquery.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/thread_session.h"
#include "module/common/payroll_text.h"
#include "module/shell/mir_main_form.h"
#include "platform/components/guarded.h"
#include "platform/controls/menu.h"
#include "platform/controls/page_control.h"
#include "platform/controls/screen.h"
#include "platform/controls/standard.h"
#include "tests/support/report_user.h"

namespace {

template <class Signature>
auto Export(const char* name) {
    static const LibraryHandle library = LoadOutsideLibrary(u"libmodule.so"_s);
    return FindExport<Signature>(library, name);
}

// The card has some fields twice, for employees with and without a row in the month, and shows only one of the two.
TComponent* Find(TForm& form, const QString& name) {
    if (TComponent* found = form.FindComponent(name)) return found;
    for (const QString& twin : {u"__1"_s, u"__2"_s})
        if (auto* control = dynamic_cast<TControl*>(form.FindComponent(name + twin)); control && control->Visible())
            return control;
    return nullptr;
}

// Brings the pages that hold the control to the front, from the innermost page control outwards.
// From page 1 to page 3 it moves forward twice. The number of turns is bounded, so a page that
// can't be reached doesn't hang the test.
void TurnTo(TControl& control) {
    for (TWinControl* parent = control.Parent(); parent; parent = parent->Parent()) {
        auto* page = dynamic_cast<TTabSheet*>(parent);
        if (!page) continue;
        auto& pages = dynamic_cast<TPageControl&>(*page->Parent());
        for (int turn = 0; turn < pages.PageCount() && pages.ActivePage() != page; ++turn)
            pages.SelectNextPage(page->PageIndex() > pages.ActivePageIndex());
        Settle();
    }
}

void Choose(TCustomComboBox& box, const QString& value) {
    const auto* bound = dynamic_cast<TZelComboBox*>(&box);
    // The value is looked for among the bound values first, then among the shown texts, and only
    // then read as an index.
    int place = bound ? bound->Values()->IndexOf(value) : -1;
    if (place < 0) place = box.Items()->IndexOf(value);
    if (place < 0) place = value.toInt();
    // One key press per item and one to spare: with five items and nothing chosen (-1), the last
    // item takes five times Down.
    for (int key = 0; key <= box.Items()->Count() && box.ItemIndex() != place; ++key) {
        box.SetFocus();
        Press(box.ItemIndex() < place ? "Down" : "Up");
    }
    EXPECT_EQ(box.ItemIndex(), place) << box.Name().toStdString();
    if (box.Focused()) Press("Tab");
}

void Choose(TListBox& list, const QString& value) {
    list.ClearSelection();
    list.SetSelected(list.Items()->IndexOf(value), true);
}

void Act(TForm& form, const QString& doing) {
    // Only the first = splits: "Editor=RESULT = SSKNormalGun * 10" gives Editor and the whole
    // formula.
    const QString name = doing.section(u'=', 0, 0), value = doing.section(u'=', 1);
    TComponent* component = Find(form, name);
    if (TForm* const opened = Screen().ActiveForm(); !component && opened) component = Find(*opened, name);
    if (!component) {
        // What names no control must be a key such as F5. A value or a misspelt name fails here.
        ASSERT_FALSE(doing.contains(u'=') || QKeySequence(doing)[0].key() == Qt::Key_unknown) << doing.toStdString();
        return Press(qPrintable(doing));
    }
    if (auto* item = dynamic_cast<TMenuItem*>(component)) return Guarded([item] { item->Click(); }), Settle();

    auto& control = dynamic_cast<TControl&>(*component);
    TurnTo(control);
    if (auto* box = dynamic_cast<TCustomComboBox*>(&control)) return Choose(*box, value);
    if (auto* list = dynamic_cast<TListBox*>(&control)) return Choose(*list, value);
    if (auto* group = dynamic_cast<TCustomRadioGroup*>(&control)) return ClickOn(*group->Button(value.toInt()));
    if (auto* box = dynamic_cast<TCheckBox*>(&control)) return box->SetFocus(), Press("Space");
    if (!doing.contains(u'=')) return ClickOn(control), AwaitReports();
    auto& field = dynamic_cast<TWinControl&>(control);
    field.SetFocus();
    // Otherwise the keys would land in whichever control has the focus.
    ASSERT_TRUE(field.Focused()) << doing.toStdString();
    Press("Ctrl+A");
    // An empty value, as in "cikis_tar=", clears the field: Ctrl+A has selected its text and Del
    // removes it.
    value.isEmpty() ? Press("Del") : Type(value);
    Press("Tab");
}

}  // namespace

// Logs in as the desktop does it.
Clerk::Clerk(const QString& database, const QString& company, TDataBaseType dialect)
    : session_(CreateSession<TPG_VClass>(npMirvalen)) {
    session_->SetDataBaseType(dialect);
    session_->SetDB_HostName({});
    session_->SetDataBaseName(database);
    session_->SetDB_UserName(u"DENEME"_s);
    session_->OnayliVer().SetMajor(9);
    session_->Mh_Hes_Ent = u'E';
    session_->SetZelvar_User(1);
    session_->SetZelvar_User_Name(u"DENEME"_s);
    session_->SetAdminMi(true);
    session_->Isletme_Kodu = 1;
    session_->SetIsYeri(company);
    session_->SetMainFormHandle(HandleOf(&host_));
    AttachHostSession(*MakeDataGlobal(session_.get(), nullptr, 0, nullptr));
    TXQuery query(nullptr);
    session_->ParamDoldur(query);
    session_->ZelSessionAyarla(true);
    Export<void(DataGlobal, int)>("InitDll")(MakeDataGlobal(session_.get(), nullptr, 0, nullptr), PayrollModule);
}

Clerk::~Clerk() {
    Export<void()>("ModulKapat")();
    session_->ZelSessionAyarla(false);
    // session_ is destroyed after this body, so the global data must let go of it first.
    ActivateDataGlobal(*MakeDataGlobal(nullptr, nullptr, 0, nullptr));
}

void Clerk::Do(const Step& step, const std::function<void(TForm&)>& then) {
    SCOPED_TRACE(testing::Message() << "program " << step.program << ": " << step.actions.toStdString());
    messages_.clear();
    refusedQuestions_ = step.refusedQuestions;
    const auto work = [&](TForm& form) {
        DoInWindow(form, step.actions);
        if (then) then(form);
    };
    // work refers to locals of this call. Whoever runs it, ShowModal or the branch below, empties
    // inDialog_ first, so it runs once and isn't kept.
    inDialog_ = work;
    Export<void(DataGlobal, int, int, bool)>("ProgramCalistir")(MakeDataGlobal(session_.get(), nullptr, 0, nullptr),
                                                                PayrollModule, step.program, false);
    Settle();
    // Still set means that the program returned without a modal window, so the window it left open
    // is worked on here.
    if (std::exchange(inDialog_, {})) {
        const QPointer<TForm> form = Screen().ActiveForm();
        ASSERT_TRUE(form && form != &host_) << messages_.join(u'\n').toStdString();
        work(*form);
        if (auto* selection = dynamic_cast<TOnSorguForm*>(form.data()); selection && selection->ActiveRaporForm())
            selection->ActiveRaporForm()->Close();
        if (form && form->Visible()) form->Close();
        Settle();
    }
    EXPECT_EQ(ahead_, QStringList()) << "The window closed too soon";

    static const QRegularExpression done(u"^[\\w ]+ ([Tt]amamlandı|oluşturuldu)\\.$"_s,
                                         QRegularExpression::UseUnicodePropertiesOption);
    // Drops messages that consist wholly of such a sentence, such as "İşlem tamamlandı."; an
    // expected pattern sees only what remains.
    messages_.removeIf([](const QString& text) { return text.contains(done); });
    const QString told = messages_.join(u'\n');
    // No pattern means that he must be told nothing. A pattern that starts with "^$|" accepts
    // silence too.
    EXPECT_TRUE(step.expectedMessages.isEmpty() ? told.isEmpty()
                                                : told.contains(QRegularExpression(step.expectedMessages)))
        << "He was told: " << told.toStdString();
}

void Clerk::DoInWindow(TForm& form, const QString& actions) {
    ahead_ = actions.split(u"; "_s, Qt::SkipEmptyParts);
    Proceed(form);
}

void Clerk::Proceed(TForm& form) {
    const QPointer<TForm> open = &form;
    // Actions that are left when a dialog closes go to the window below it, or else make Do fail.
    while (!ahead_.isEmpty() && open && open->Visible() && open->ModalResult == mrNone) {
        const QString doing = ahead_.takeFirst();
        if (ahead_.isEmpty() && BeforeLastAction) BeforeLastAction();
        Act(form, doing);
    }
}

TModalResult Clerk::MessageBox(const QString& text, TApplication::TMessageButtons buttons) {
    const bool isQuestion = buttons == TApplication::YesNo || buttons == TApplication::YesNoCancel;
    if (isQuestion && !refusedQuestions_.isEmpty() && text.contains(QRegularExpression(refusedQuestions_))) return mrNo;
    if (isQuestion && !text.startsWith(MissingDays)) return mrYes;
    messages_.append(text);
    return isQuestion ? mrNo : mrOk;
}

bool Clerk::Execute(TCommonDialog&) {
    ADD_FAILURE() << "Nobody answers a dialog";
    return false;
}

void Clerk::ShowModal(TForm& form) {
    if (const auto work = std::exchange(inDialog_, {}))
        work(form);
    else
        Proceed(form);
    // Actions that ran out without a button leave mrNone, which would mean that the dialog is
    // still open.
    if (form.ModalResult == mrNone) form.ModalResult = mrCancel;
}
