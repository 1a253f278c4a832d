// The navigator: one set of buttons for all forms of a module.

#include <QGuiApplication>
#include <QKeyEvent>

#include "framework/controls/dbn_edit.h"
#include "framework/controls/key_edit.h"
#include "framework/data/record_json.h"
#include "framework/data/record_locks.h"
#include "framework/data/unsaved_input.h"
#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/form_visuals.h"
#include "framework/forms/form_voucher.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/nav_button.h"
#include "framework/forms/zelvar_form_navigator.h"
#include "framework/forms/record_tools.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/grids/host_tools.h"
#include "framework/grids/zelvar_grid.h"
#include "platform/components/messages.h"
#include "platform/controls/combo_box.h"
#include "platform/controls/frame.h"
#include "platform/controls/key_numbers.h"
#include "platform/controls/memo.h"
#include "platform/controls/menu.h"
#include "platform/controls/screen.h"
#include "platform/controls/string_grid.h"
#include "platform/controls/tool_bar.h"
#include "platform/data/data_source.h"
#include "platform/runtime/handles.h"

namespace {

constexpr Nav o = Nav::Off;
constexpr Nav I = Nav::On;
// Keep leaves a button as it is, so a method can apply several tables in turn, and a later table
// changes just the buttons that it names.
constexpr Nav k = Nav::Keep;

// The order is: first, prior, next, last, insert, delete, post, cancel. I enables a button and o disables it.
constexpr NavStates BrowsingButtons = {I, I, I, I, I, I, o, o};
constexpr NavStates BrowsingButtonsWithoutDelete = {I, I, I, I, I, o, o, o};
// A record that is being edited or inserted has to be posted or cancelled before the user can move
// on with the buttons.
constexpr NavStates EditingButtons = {o, o, o, o, o, o, I, I};
constexpr NavStates ButtonsWithoutInsertAndDelete = {I, I, I, I, o, o, I, I};
constexpr NavStates ViewingButtons = {I, I, I, I, o, o, o, o};
constexpr NavStates AllButtons = {I, I, I, I, I, I, I, I};
// An empty initialiser fills the array with zeros, and zero is Nav::Off. The order of the
// enumerators in Nav therefore matters here.
constexpr NavStates NoButtons = {};

// One of these fields is enough to enable the user button. ShowAuditFields lists them in this
// order.
const QString AuditFields[] = {u"KAYITYAPANKUL"_s, u"KAYITTARIHI"_s, u"DUZELTMEYAPANKUL"_s, u"DUZELTMETARIHI"_s};

// Null if no form has the focus or if the focused form is of another class. This can differ from
// GetActiveForm, which returns the form last reported to the host.
TBasisZelForm* ActiveForm() { return dynamic_cast<TBasisZelForm*>(Screen().ActiveForm()); }

// Returns the form to which a query belongs, also if a frame on that form owns the query.
TComponent* FormOf(TComponent* owner) {
    const auto* frame = dynamic_cast<TFrame*>(owner);
    return frame ? frame->Owner() : owner;
}

// In a query over joined tables the fields can carry the table name as a prefix. The plain name is
// tried first, then the main table, then the supplementary one, and the first match wins. Null if
// none of the three exists.
TField* FindAuditField(const TXQuery& query, const QString& name) {
    if (TField* field = query.FindField(name)) return field;
    if (TField* field = query.FindField(query.TableName + u'.' + name)) return field;
    return query.FindField(query.SuppTableName + u'.' + name);
}

// Module 12 with program 4 gives "12#$#4". The separator keeps it apart from module 1 with program
// 24, which gives "1#$#24". LoadMappings builds its lists with the same function, so a plain text
// comparison finds a program.
QString ProgramKey(int module, int program) { return u"%1#$#%2"_s.arg(module).arg(program); }

// A negative module or program number means no match, whatever the list holds. The session is read
// without a check, so callers make sure first that the thread has one.
bool IsCurrentProgramIn(const QStringList& mapping) {
    const TBasisClass& session = Session();
    return session.Zelvar_Modul() >= 0 && session.Zelvar_Program() >= 0 &&
           mapping.contains(ProgramKey(session.Zelvar_Modul(), session.Zelvar_Program()));
}

// Returns the program whose right a user needs to lock records of this program. For some programs it is another one.
int ProgramWithLockRight(int module, int program) {
    struct Row {
        int program, right;
    };
    // The same program number leads to different rights: program 4 needs 163 in module 1, 314 in
    // module 12 and 29 in the remaining modules.
    constexpr Row stock[] = {{1, 160}, {2, 161}, {3, 162}, {4, 163}, {11, 164}, {12, 166}, {75, 165}};
    constexpr Row invoices[] = {{4, 314}};
    constexpr Row others[] = {{1, 71}, {4, 29}, {12, 70}};
    const std::span<const Row> rows = module == 1    ? std::span<const Row>(stock)
                                      : module == 12 ? std::span<const Row>(invoices)
                                                     : std::span<const Row>(others);
    for (const Row& row : rows)
        if (row.program == program) return row.right;
    // A program without a row needs its own right. Program 1 of module 12 gives 1, not 71, because
    // the table for the other modules is not searched as well.
    return program;
}

// Runs a test that may query the database. Without a session the test is not run at all, so it can
// call Session() freely.
template <class Test>
bool IsTrueWithoutError(Test test) {
    try {
        return ThreadSession && test();
    } catch (const Exception&) {
        return false;  // after an error the button stays disabled
    }
}

// Recalls the text that the user left in the focused control last. Controls other than TDBNEdit do this when they get
// Ctrl+Right.
void EnterLastValue(TBasisZelForm* form) {
    if (auto* edit = form ? dynamic_cast<TDBNEdit*>(form->ActiveControl()) : nullptr) return edit->SonDegerYaz();
    // The event is posted, not sent, so the control handles it after the current click or key has
    // been dealt with. The event queue takes ownership of it.
    if (QObject* focus = QGuiApplication::focusObject())
        QCoreApplication::postEvent(focus, new QKeyEvent(QEvent::KeyPress, Qt::Key_Right, Qt::ControlModifier));
}

// Checks the field in which the user is typing and calculates what depends on it, as if he had left it. An edit for a
// key is skipped, because leaving it would search for another record.
void FinishTypedField(TBasisZelForm& form) {
    auto* const edit = dynamic_cast<TCustomEdit*>(form.ActiveControl());
    if (!edit || dynamic_cast<TKeyEdit*>(edit)) return;
    const TFieldDataLink* const link = DataLinkOf(edit);
    // HasUnsavedInput may have written the text to its field already, but without checking it.
    if (link ? link->Modified() || (link->Editing() && edit->Modified()) : edit->Modified()) form.FinishActiveControl();
}

// Selects the text of the active control, so that typing replaces the value of the record that is shown now.
void SelectActiveText(const TBasisZelForm& form) {
    TWinControl* const control = form.ActiveControl();
    if (auto* combo = dynamic_cast<TCustomComboBox*>(control)) combo->SelectAll();
    // A memo is left out, because a single key would otherwise replace its whole text.
    if (auto* edit = dynamic_cast<TCustomEdit*>(control); edit && !dynamic_cast<TCustomMemo*>(edit)) edit->SelectAll();
}

// Moves the focus to the key of a new record. If it stayed in an amount, the key that the user types next would become
// the amount.
void FocusKeyOfNewRecord(const TBasisZelForm& form, const TXQuery& added) {
    const TWinControl* const focused = form.ActiveControl();
    // The focus stays where it is if it is not in an edit, or if it is in a key already.
    if (!dynamic_cast<const TCustomEdit*>(focused) || dynamic_cast<const TKeyEdit*>(focused)) return;
    for (TWinControl* control : form.TabControls()) {
        auto* const key = dynamic_cast<TKeyEdit*>(control);
        // A form can hold keys of several data sets. The first one in the tab order that belongs
        // to the new record and can take the focus is chosen; if there is none, the focus does not
        // move.
        if (key && key->CanFocus() && key->DataSource() && key->DataSource()->DataSet() == &added)
            return key->SetFocus();
    }
}

// If a list has the focus, the record of its current row is shown first. So the question whether to delete it appears
// over that record.
bool MayDelete(const TXQuery* records) {
    // Returns false if the deletion must not start. Without an active form there is nothing to
    // check here.
    TBasisZelForm* form = ActiveForm();
    if (!form) return true;
    auto* const list = dynamic_cast<TZelvarGrid*>(form->ActiveControl());
    // A list over another query does not matter, since its current row is not the record to be
    // deleted. If the chosen record cannot be shown, the deletion is given up.
    if (list && records && list->SourceQuery() == records && !list->ShowChosenRecordInForm()) return false;
    // The voucher lock is checked after the row has been shown, so the form holds the chosen
    // record by then. Forms without integration skip this check.
    return !SupportsIIntegration(*form) || !CheckFormVoucherLock(*form);
}

void UseTool(int kind, TBasisZelForm& form) {
    switch (kind) {
        case NavLog: return LogAc(form);
        case NavTag: return ShowTagEditor(form, TagKind::OfRecord);
        // The cast drops the result, because this function returns nothing.
        case NavLink: return void(GenerateLink(form, true));
        case NavLock: return ShowLockSettings(form);
        case NavImport: return form.DataImportWizardShow({});
        case NavDataVis: return ShowDV(form);
        default: return;
    }
}

}  // namespace

void TBasGFrmDM::CreateNavigator() {
    // The position of a name is the number of its button, so the order must match NavigatorButton
    // and there must be NavButtonCount names. Entry 9, for example, is LastValueBtn and belongs to
    // NavLastValue.
    constexpr QStringView names[] = {
        u"IlkBtn",  u"PriorBtn",     u"NextBtn", u"LastBtn", u"InsertBtn", u"DeleteBtn", u"PostBtn",   u"CancelBtn",
        u"UserBtn", u"LastValueBtn", u"LogBtn",  u"TagBtn",  u"LinkBtn",   u"LockBtn",   u"ImportBtn", u"DataVisBtn"};
    for (int kind = 0; kind < NavButtonCount; ++kind) {
        auto* button = new TNavButton(this);
        button->SetName(names[kind].toString());
        // NavButtonClick reads the button's number back from Tag. It must equal the index in
        // buttons_, or a click would run the command of another button.
        button->Tag = kind;
        button->OnClick = {this, &TBasGFrmDM::NavButtonClick};
        buttons_[size_t(kind)] = button;
    }
    const auto addTool = [this](const QString& name) {
        auto* button = new TToolButton(this);
        button->SetName(name);
        return button;
    };
    parbtn = addTool(u"parbtn"_s);
    OrtakRefRehBtn = addTool(u"OrtakRefRehBtn"_s);
    AboutBtn = addTool(u"AboutBtn"_s);
    F2RehberBtn = addTool(u"F2RehberBtn"_s);
}

// Reads which programs have the log, tag and lock buttons. The lists are kept in memory, because
// the button states are worked out again after many record operations.
void TBasGFrmDM::LoadMappings() {
    TXQuery query(nullptr);
    const auto load = [&](const QString& table) {
        QStringList keys;
        // The result of RecSQL decides whether the loop starts, so an empty table gives an empty
        // list. After that, the end of the data stops it.
        for (bool more = query.RecSQL(u"SELECT DISTINCT MODUL_NO,PROGRAM_NO FROM "_s + table); more;
             more = !query.Eof()) {
            keys.append(ProgramKey(int(query.FieldByName(u"MODUL_NO")->AsInteger()),
                                   int(query.FieldByName(u"PROGRAM_NO")->AsInteger())));
            query.Next();
        }
        return keys;
    };
    logMapping_ = load(u"ZELVARLOG_MAPPING"_s);
    tagMapping_ = load(u"HASHTAGTABLEVIEW_MAPPING"_s);
    lockMapping_ = load(u"LOCKEDDATA_MAPPING"_s);
    LoadLockMappings();
}

void TBasGFrmDM::SetQuery(TXQuery* query) {
    query_ = query;
    // The query belongs to someone else and can be destroyed before this module. The request makes
    // sure that Notification hears of it.
    FreeNotification(query);
}

void TBasGFrmDM::Notification(TComponent* component, Operation operation) {
    TDataModule::Notification(component, operation);
    // Without this, the next button update would use a destroyed query. The comparison ignores
    // other components that are removed.
    if (operation == Operation::Remove && component == query_) query_ = nullptr;
}

void TBasGFrmDM::Bind(TDataSource* source) {
    auto* query = dynamic_cast<TXQuery*>(source->DataSet());
    // This also catches a source without a data set. It throws before anything has been changed,
    // so the earlier binding stays in force.
    if (!query) throw EComponentError(u"%1 shows no TXQuery"_s.arg(source->Name()));
    customDs_ = false;
    SetQuery(query);
    query->OnPluginNotify = {this, &TBasGFrmDM::PluginNotify};
    // Both handlers sit on the query itself. They let it report record events for plug-ins and
    // changed master values without knowing the form.
    query->OnMasterFieldValuesChanged = {this, &TBasGFrmDM::MasterValuesChanged};
}

bool TBasGFrmDM::IsOpen() const { return query_ && query_->Active(); }
// IsBrowsing and IsEditing use query_ without a check. Callers must have bound a query or tested
// for null before.
bool TBasGFrmDM::IsBrowsing() const { return query_->State() == TDataSetState::Browse; }
bool TBasGFrmDM::IsEditing() const {
    return query_->State() == TDataSetState::Edit || query_->State() == TDataSetState::Insert;
}

// A closed data set is neither browsing nor editing, so the first eight buttons then keep their
// states. If a record is already being edited, the move buttons are enabled along with post and
// cancel, whereas ZelButonSet disables them.
void TBasGFrmDM::SetDS(TDataSource* DSName) {
    Bind(DSName);
    if (IsBrowsing()) DBButonlari(BrowsingButtons);
    if (IsEditing()) DBButonlari(ButtonsWithoutInsertAndDelete);
    ShowNavigatorOf(query_->Owner());
}

// Sets the buttons whatever the state of the data set is, and does not call ShowNavigatorOf. The
// same holds for the next three methods.
void TBasGFrmDM::SetDSNotDelete(TDataSource* DSName) {
    Bind(DSName);
    DBButonlari(BrowsingButtonsWithoutDelete);
}

void TBasGFrmDM::SetDSNotInsert(TDataSource* DSName) {
    Bind(DSName);
    DBButonlari(ButtonsWithoutInsertAndDelete);
}

void TBasGFrmDM::SetDSOnlyIzle(TDataSource* DSName) {
    Bind(DSName);
    DBButonlari(ViewingButtons);
}

void TBasGFrmDM::SetParamDS(TDataSource* DSName) {
    Bind(DSName);
    DBButonlari(EditingButtons);
}

void TBasGFrmDM::SetCustomDS(TComponent* Aowner, const std::vector<int>& ButtonEnabledValue) {
    // An owner of another class changes nothing, and the earlier binding stays.
    if (!dynamic_cast<TBasisZelForm*>(Aowner)) return;
    // With no query bound, RunRecordCommand has no records to act on and just tells the form which
    // operation was chosen.
    SetQuery(nullptr);
    customDs_ = true;
    NavStates states = AllButtons;
    // The numbers are those of Nav: 0 disables, 1 enables and 2 leaves a button as it is. {1, 1,
    // 1, 1, 0, 0, 0, 0} allows moving and nothing else. A list that does not have eight values is
    // ignored, and the eight buttons are enabled.
    if (ButtonEnabledValue.size() == states.size())
        for (size_t i = 0; i < states.size(); ++i) states[i] = Nav(ButtonEnabledValue[i]);
    DBButonlari(states);
    ShowNavigatorOf(Aowner);
}

void TBasGFrmDM::ResetDS() {
    // The query must go first. DBButonlari then finds no audit fields and disables the user button
    // too.
    SetQuery(nullptr);
    DBButonlari(NoButtons);
}

// States other than browse, edit and insert leave the buttons unchanged.
void TBasGFrmDM::ZelButonSet() {
    if (!IsOpen()) return;
    if (IsBrowsing()) DBButonlari(BrowsingButtons);
    if (IsEditing()) DBButonlari(EditingButtons);
    ShowNavigatorOf(query_->Owner());
}

void TBasGFrmDM::ZelButonSetNotDelete() {
    if (!IsOpen()) return;
    if (IsBrowsing()) DBButonlari(BrowsingButtonsWithoutDelete);
    if (IsEditing()) DBButonlari(EditingButtons);
}

void TBasGFrmDM::ZelButonSetOnlyPost() {
    if (IsOpen()) DBButonlari({o, o, o, o, o, o, I, o});
}

void TBasGFrmDM::ZelButonSetParam() {
    if (!IsOpen()) return;
    // Post and cancel are left alone here and enabled below during editing. Outside editing they
    // therefore keep the state that they had before.
    DBButonlari({o, o, o, o, o, o, k, k});
    if (IsEditing()) DBButonlari({k, k, k, k, k, k, I, I});
}

// The tables add up. Browsing ends with the four move buttons enabled and the other four disabled,
// editing with just post and cancel enabled. The middle table applies in every state, so insert
// and delete are disabled for a closed query as well.
void TBasGFrmDM::ZelButonSetNotInsert() {
    if (!query_) return;
    if (IsBrowsing()) DBButonlari({I, I, I, I, k, k, o, o});
    DBButonlari({k, k, k, k, o, o, k, k});
    if (IsEditing()) DBButonlari({o, o, o, o, k, k, I, I});
}

void TBasGFrmDM::ZelButonSetOnlyIzle() {
    if (!query_) return;
    if (IsBrowsing()) DBButonlari({I, I, I, I, k, k, o, o});
    DBButonlari({k, k, k, k, o, o, k, k});
    // Unlike in ZelButonSetNotInsert, post and cancel are disabled too, so during editing none of
    // the eight buttons is left.
    if (IsEditing()) DBButonlari({o, o, o, o, k, k, o, o});
}

// Applies a table to the first eight buttons and works out the others afresh from the session, the
// query and the active form. The methods that set button states end here, so the host and the form
// get to see the same result.
void TBasGFrmDM::DBButonlari(const NavStates& states) {
    TBasisZelForm* form = ActiveForm();
    // Zero stands for no host, and then no messages are posted.
    const qint32 host = ThreadSession ? ThreadSession->MainFormHandle() : 0;
    const auto tellHost = [&](int kind) {
        if (host > 0) PostTo(host, HostMessage::NavigatorState, kind, GetButton(kind)->Enabled());
    };
    for (int kind = NavFirst; kind <= NavCancel; ++kind) {
        // An unchanged button is not reported to the host either.
        if (states[size_t(kind)] == Nav::Keep) continue;
        GetButton(kind)->SetEnabled(states[size_t(kind)] == Nav::On);
        tellHost(kind);
    }
    const bool isGeneralLine = ThreadSession && ThreadSession->ZelvarPrg() == npProf;
    GetButton(NavUser)->SetEnabled(HasAuditFields());
    GetButton(NavLastValue)->SetEnabled(true);
    GetButton(NavLog)->SetEnabled(CheckAndGetLogButtonEnabled());
    GetButton(NavTag)->SetEnabled(CheckAndGetTagButtonEnabled());
    // The link button follows the tag button, so it has to be set after it.
    GetButton(NavLink)->SetEnabled(GetButton(NavTag)->Enabled());
    GetButton(NavLock)->SetEnabled(CheckAndGetLockButtonEnabled(form));
    GetButton(NavImport)->SetEnabled(CheckAndGetDataImportButtonEnabled(form));
    GetButton(NavDataVis)->SetVisible(isGeneralLine);
    // This reads the user button, which must have been updated above.
    GetButton(NavDataVis)->SetEnabled(isGeneralLine && GetButton(NavUser)->Enabled());
    tellHost(NavUser);
    tellHost(NavLastValue);
    // This comes last, because the form reads the finished states from the buttons.
    if (form) form->ShowNavigatorState(*this);
}

// Updates one button without touching the others. It is used after a move to another record, since
// the form's answer can depend on the record that it shows.
void TBasGFrmDM::UpdateLockButtonEnabled() {
    TBasisZelForm* form = ActiveForm();
    if (!form) return;
    GetButton(NavLock)->SetEnabled(CheckAndGetLockButtonEnabled(form));
    form->ShowNavigatorState(*this);
}

bool TBasGFrmDM::HasAuditFields() const {
    // A record that is being inserted counts as having no audit data, even if the query has the
    // fields.
    return IsOpen() && query_->State() != TDataSetState::Insert &&
           std::any_of(std::begin(AuditFields), std::end(AuditFields),
                       [this](const QString& name) { return FindAuditField(*query_, name) != nullptr; });
}

void TBasGFrmDM::ShowAuditFields() const {
    // The same conditions are tested again, because the data set may have changed since the button
    // was enabled.
    if (!IsOpen() || query_->State() == TDataSetState::Insert) return;
    QString text;
    for (const QString& name : AuditFields)
        if (const TField* field = FindAuditField(*query_, name)) text += name + u'=' + field->AsString() + u"\r\n"_s;
    CallKayitDetayGoster(text);
}

bool TBasGFrmDM::CheckAndGetLogButtonEnabled() const {
    constexpr int logModule = 27;
    constexpr int logProgram = 99;
    // The tests run from left to right and stop at the first that fails, so the user right is
    // looked up last. It is the right to view the log program, not the current one.
    return IsTrueWithoutError([&] {
        return Session().Log_Tutulacak() == u'E' && Session().DataBaseType() == dtMsSQL &&
               IsCurrentProgramIn(logMapping_) &&
               CheckUserRight(logModule, logProgram, ViewOperation, 0, false, false, {});
    });
}

bool TBasGFrmDM::CheckAndGetTagButtonEnabled() const {
    return IsTrueWithoutError([&] { return Session().ZelvarPrg() == npProf && IsCurrentProgramIn(tagMapping_); });
}

bool TBasGFrmDM::CheckAndGetLockButtonEnabled(TBasisZelForm* form) const {
    return IsTrueWithoutError([&] {
        if (!form || !IsCurrentProgramIn(lockMapping_)) return false;
        if (!form->CheckLockBtnEnable() && !Session().AdminMi()) return false;
        // An administrator needs neither the form's consent nor the right, but the program must
        // still be in the mapping.
        if (Session().AdminMi()) return true;
        const int module = Session().Zelvar_Modul();
        // For program 4 of module 12, this asks for the insert right on program 314 of the same
        // module.
        return CheckUserRight(module, ProgramWithLockRight(module, Session().Zelvar_Program()), InsertOperation, 0,
                              false, false, {});
    });
}

bool TBasGFrmDM::CheckAndGetDataImportButtonEnabled(const TBasisZelForm* form) const {
    return form && form->EnableDragDropExcelImport();
}

void TBasGFrmDM::ShowNavigatorOf(TComponent* owner) const {
    auto* form = dynamic_cast<TBasisZelForm*>(FormOf(owner));
    // The owner can be something other than a form or a frame, such as a data module. The form
    // last reported to the host is used then.
    if (!form) form = GetActiveForm();
    if (form && form->FormNavigator() && !customDs_) {
        for (const int kind : {NavInsert, NavDelete}) form->FormNavigator()->ReserveButton(kind);
        form->ShowNavigatorState(*this);
    }
    // This also applies to forms that handle the buttons themselves, for which the block above is
    // skipped.
    if (form && !form->EnableDbNavigationMenu()) form->SetEnableDbNavigationMenu(true);
}

// Runs a record operation on the query. Without `actsOnQuery` only the form is told, because it may have records of its
// own.
void TBasGFrmDM::RunRecordCommand(int kind, TBasisZelForm* form, bool actsOnQuery) {
    struct Step {
        TZelDS operation;
        void (*run)(TXQuery&);
    };
    // The button number is the index, so the rows must follow NavigatorButton from NavFirst to
    // NavCancel. TZelDS has another order: button 1 is prior, while operation 1 is zdsLast. A
    // number above 7 must not be passed.
    constexpr Step steps[] = {
        {zdsFirst, [](TXQuery& query) { query.First(); }},   {zdsPrior, [](TXQuery& query) { query.Prior(); }},
        {zdsNext, [](TXQuery& query) { query.Next(); }},     {zdsLast, [](TXQuery& query) { query.Last(); }},
        {zdsInsert, [](TXQuery& query) { query.Insert(); }}, {zdsDelete, [](TXQuery& query) { query.Delete(); }},
        {zdsPost, [](TXQuery& query) { query.Post(); }},     {zdsCancel, [](TXQuery& query) { query.Cancel(); }},
    };
    const Step& step = steps[kind];
    // This must come before the check for unsaved input, because finishing a field can change the
    // record. Cancel and delete skip it, as they throw the typed text away anyway.
    if (actsOnQuery && form && kind != NavCancel && kind != NavDelete) FinishTypedField(*form);
    if (actsOnQuery && query_) {
        // Prior, next and insert do not ask about lost input while a new record is being inserted.
        // First and last still do.
        const bool staysOnNew =
            (kind == NavPrior || kind == NavNext || kind == NavInsert) && query_->State() == TDataSetState::Insert;
        const auto losesInput = [&] {
            // Null if there is no form or if it has no records that follow the query.
            auto* const following = dynamic_cast<FollowingRecords*>(form);
            return HasUnsavedInput(*query_) || (following && following->LoseInputWith(*query_));
        };
        // Buttons 0 to 4 leave the current record, so the user is asked first. If he refuses, the
        // query does not move and the form is not told. The question comes last in the condition,
        // so it appears only if input would be lost.
        if (kind <= NavInsert && !staysOnNew && losesInput() && !ConfirmDiscardingInput()) return;
        step.run(*query_);
        if (form && kind == NavInsert) FocusKeyOfNewRecord(*form, *query_);
    }
    // The form is told after the query has acted, so it finds the new record. If the operation
    // raises an exception, this is not reached.
    if (form) form->ZelDSMes(step.operation, true);
    // The session is tested first, because IsCurrentProgramIn needs one.
    if (ThreadSession && IsCurrentProgramIn(lockMapping_)) UpdateLockButtonEnabled();
    if (actsOnQuery && form) SelectActiveText(*form);
}

void TBasGFrmDM::NavButtonClick(TObject* sender) {
    const auto* button = dynamic_cast<TNavButton*>(sender);
    // OnClick can also be called from code, so a disabled button is refused here as well.
    if (!button || !button->Enabled()) return;
    TBasisZelForm* form = ActiveForm();
    switch (const int kind = int(button->Tag)) {
        // The menu item's own handler runs before the query moves, with the item itself as the
        // sender.
        case NavFirst: Menuilk->OnClick(Menuilk); return RunRecordCommand(kind, form);
        case NavPrior: MenuOnceki->OnClick(MenuOnceki); return RunRecordCommand(kind, form);
        case NavNext: MenuSonraki->OnClick(MenuSonraki); return RunRecordCommand(kind, form);
        case NavLast: MenuSon->OnClick(MenuSon); return RunRecordCommand(kind, form);
        case NavDelete:
            if (MayDelete(query_)) RunRecordCommand(kind, form);
            return;
        case NavInsert:
        case NavPost:
        case NavCancel: return RunRecordCommand(kind, form);
        case NavUser: return ShowAuditFields();
        case NavLastValue: return EnterLastValue(form);
        default:
            if (form) UseTool(kind, *form);
    }
}

// Plug-ins get the current record as JSON text together with the number of the event.
void TBasGFrmDM::PluginNotify(TXQuery* query, int eventId) { NotifyDataForPlugins(eventId, RecordToJsonText(*query)); }

void TBasGFrmDM::MasterValuesChanged(TObject*) {
    TBasisZelForm* form = GetActiveForm();
    // The query may belong to a form in the background. Its changes must not reach the form that
    // is active now.
    if (!form || !query_ || FormOf(query_->Owner()) != form) return;
    form->MasterFieldValuesChanged();
    if (IsCurrentProgramIn(lockMapping_)) UpdateLockButtonEnabled();
}

bool TBasGFrmDM::NavigatesRecordsOf(const TBasisZelForm& form) const {
    // A form with custom handling has no query to compare, so it is accepted without a look at its
    // records.
    return customDs_ || (query_ && FormOf(query_->Owner()) == &form);
}

void TBasGFrmDM::RequestSearch(bool withAlt) const {
    const TBasisZelForm* form = ActiveForm();
    // A modal form blocks the other windows, so no search is requested from the host.
    if (form && !form->IsModal()) PostTo(Session().MainFormHandle(), HostMessage::Search, withAlt);
}

// The key is passed by reference. Setting it to Key::None uses it up, so that the focused control
// does not handle it as well.
void TBasGFrmDM::OnChildFormKeyDown(quint16& key, TShiftState shift, TBasisZelForm& form) {
    const auto isOneOf = [&](std::initializer_list<QStringView> classes) {
        const TWinControl* control = form.ActiveControl();
        // The class name must match exactly, so a class derived from a listed one is not
        // recognised.
        return control && std::any_of(classes.begin(), classes.end(),
                                      [&](QStringView name) { return control->ClassName() == name; });
    };
    const bool inSpreadsheet = isOneOf({u"TdxSpreadSheet", u"TZelvarSpreadSheet", u"TF1Book_5"});
    const auto move = [&](int kind, bool allowed = true) {
        // A key can arrive from a form whose records the navigator does not show. The query must
        // stay untouched then.
        const bool isOwnKey = allowed && NavigatesRecordsOf(form);
        // The key must not also move a list to another line in the record that has just been shown.
        if (isOwnKey && kind <= NavLast && !dynamic_cast<TStringGrid*>(form.ActiveControl())) key = Key::None;
        // If the key does not apply to the query or the button is disabled, the form is still
        // told, so that it can act on its own records.
        RunRecordCommand(kind, &form, isOwnKey && GetButton(kind)->Enabled());
    };
    // This must be tested before Ctrl alone, which is also true for Ctrl+Alt. The return keeps
    // these keys from running the plain Ctrl commands.
    if (shift.ctrl && shift.alt) {
        // On the Turkish F keyboard, Ctrl+Alt+F types a character that mail addresses need, so G is used instead.
        if (key == (IsTurkishFKeyboard() ? 'G' : 'F') && !inSpreadsheet) RequestSearch(true);
        if (key == 'K' && IsApprovedVersionAtLeast(5, 0, 2)) ShowQRCodeBarcode(&form);
        return;
    }
    if (shift.ctrl) {
        switch (key) {
            case Key::End: return move(NavLast);
            case Key::Home: return move(NavFirst);
            case 'D':
            case 'E':
                // The message carries 1 for D and 0 for E. It has to be posted before the key is
                // cleared below.
                PostTo(Session().MainFormHandle(), HostMessage::TileWindows, key == 'D');
                key = Key::None;  // otherwise Ctrl+D would delete the selected text in an edit
                return;
            case 'F':
                if (!inSpreadsheet) RequestSearch(false);
                return;
            default: return;
        }
    }
    if (!shift.HasNoModifiers()) return;
    // In these lists the page keys scroll the rows, so the query does not move and the key is left
    // to the list. The same applies if no control is active.
    const bool pages = form.ActiveControl() && !isOneOf({u"TZelvarGrid", u"TcxGridSite", u"TZelCompGrid"});
    switch (key) {
        case Key::PageUp: return move(NavPrior, pages);
        case Key::PageDown: return move(NavNext, pages);
        case Key::F5: return move(NavPost);
        case Key::F6: return move(NavCancel);
        case Key::F7:
            // The check runs before the command, as it does for a click on the button, so F7 obeys
            // the same voucher lock.
            if (MayDelete(query_)) move(NavDelete);
            return;
        case Key::F8: return move(NavInsert);
        default: return;
    }
}
