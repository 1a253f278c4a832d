#include "framework/reports/templates/form_state.h"

#include <QRegularExpression>
#include <QScopeGuard>
#include <set>

#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "framework/reports/on_sorgu_form.h"
#include "platform/components/guarded.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_bound.h"
#include "platform/services/json.h"

namespace {

constexpr int Version = 1;

template <class Kind>
Kind* As(TWinControl& control) {
    return dynamic_cast<Kind*>(&control);
}

// --- One control ---

// Also recognises a password by the name of its edit, because one that is being shown looks like any other text.
bool IsPassword(const TCustomEdit& edit) {
    static const QRegularExpression names(u"sifre|parola|passw|pwd"_s, QRegularExpression::CaseInsensitiveOption);
    return !edit.PasswordChar().isEmpty() || edit.Name().contains(names);
}

Json LinesOf(TCustomListBox& list) {
    auto* const ticks = As<TCheckListBox>(list);
    Json lines = Json::array();
    for (int i = 0; i < list.Items()->Count(); ++i)
        lines.push_back({(*list.Items())[i], ticks                ? ticks->Checked(i)
                                             : list.MultiSelect() ? list.Selected(i)
                                                                  : i == list.ItemIndex()});
    return lines;
}

Json CellsOf(const TStringGrid& grid) {
    Json cells = Json::array();
    for (int row = grid.FixedRows(); row < grid.RowCount(); ++row)
        for (int col = grid.FixedCols(); col < grid.ColCount(); ++col)
            cells.push_back({col, row, grid.Cells(col, row)});
    return cells;
}

// Returns the value of a control, or null if it holds no option.
Json ValueOf(TWinControl& control) {
    if (const TFieldDataLink* link = DataLinkOf(&control); link && link->DataSource()) return {};
    if (const auto* edit = As<TCustomEdit>(control)) {
        if (IsPassword(*edit)) return {};
        // Stores a date as a number, because another machine may format dates differently.
        const auto date = IsDateControl(control) ? ParseDate(edit->Text()) : std::nullopt;
        return date ? Json{{"Date", *date}} : Json{{"Text", edit->Text()}};
    }
    if (const auto* picker = As<TDateTimePicker>(control)) return {{"Date", picker->DateTime()}};
    if (const auto* combo = As<TCustomComboBox>(control))
        return {{"Text", combo->Text()}, {"Index", combo->ItemIndex()}};
    if (const auto* box = As<TCheckBox>(control)) return {{"State", int(box->State())}};
    if (const auto* group = As<TCustomRadioGroup>(control)) return {{"Index", group->ItemIndex()}};
    if (const auto* button = As<TRadioButton>(control)) return {{"Checked", button->Checked()}};
    if (auto* list = As<TCustomListBox>(control)) return {{"Lines", LinesOf(*list)}};
    if (const auto* grid = As<TStringGrid>(control); grid && grid->Options() & TStringGrid::goEditing)
        return {{"Cells", CellsOf(*grid)}};
    return {};
}

// Finds the lines by their texts, because lists grow and change their order.
void SetLines(TCustomListBox& list, Json lines) {
    for (int i = 0; i < list.Items()->Count(); ++i) {
        const auto line = std::find_if(lines.begin(), lines.end(), [&](const Json& kept) {
            return kept.at(0).get<QString>() == (*list.Items())[i];
        });
        if (line == lines.end()) continue;
        const bool isOn = line->at(1).get<bool>();
        lines.erase(line);
        if (auto* ticks = As<TCheckListBox>(list)) {
            if (ticks->ItemEnabled(i)) ticks->SetChecked(i, isOn);
        } else if (list.MultiSelect()) {
            list.SetSelected(i, isOn);
        } else if (isOn) {
            list.SetItemIndex(i);
        }
    }
}

void SetChoice(TCustomComboBox& combo, const QString& text, int index) {
    const QStringList items = combo.Items()->ToList();
    if (index >= 0 && index < items.size() && items[index] == text) return combo.SetItemIndex(index);
    if (combo.Style() != TComboBox::csDropDownList || text.isEmpty() || items.contains(text)) combo.SetText(text);
}

// Ignores a value that was stored for another kind of control, which has been replaced since.
void SetValue(TWinControl& control, const Json& value) {
    const QString text = JsonMemberText(value, "Text");
    const int index = JsonMember(value, "Index", -1);
    if (auto* edit = As<TCustomEdit>(control)) {
        if (value.contains("Date")) edit->SetText(DateToText(value["Date"].get<double>()));
        if (value.contains("Text")) edit->SetText(text);
    } else if (auto* picker = As<TDateTimePicker>(control)) {
        picker->SetDateTime(JsonMember(value, "Date", picker->DateTime()));
    } else if (auto* combo = As<TCustomComboBox>(control)) {
        if (value.contains("Text")) SetChoice(*combo, text, index);
    } else if (auto* box = As<TCheckBox>(control)) {
        box->SetState(JsonMember(value, "State", box->State()));
    } else if (auto* group = As<TCustomRadioGroup>(control)) {
        const bool isOffered = index >= 0 && index < group->Items()->Count() && group->Button(index)->Visible() &&
                               group->Button(index)->Enabled();
        if (isOffered) group->SetItemIndex(index);
    } else if (auto* button = As<TRadioButton>(control)) {
        if (JsonMember<bool>(value, "Checked")) button->SetChecked(true);
    } else if (auto* list = As<TCustomListBox>(control)) {
        SetLines(*list, JsonMember(value, "Lines", Json::array()));
    } else if (auto* grid = As<TStringGrid>(control)) {
        for (const Json& cell : JsonMember<Json>(value, "Cells"))
            if (cell.at(0) < grid->ColCount() && cell.at(1) < grid->RowCount())
                grid->SetCells(cell[0], cell[1], cell.at(2).get<QString>());
    }
}

// Raises the events that follow the user's own input but not a change by code.
void RaiseInputEvents(TWinControl& control) {
    if (auto* combo = As<TCustomComboBox>(control)) {
        combo->OnChange(combo);
        combo->OnSelect(combo);
        combo->OnClick(combo);
    }
    if (auto* picker = As<TDateTimePicker>(control)) picker->OnChange(picker);
    if (auto* list = As<TCheckListBox>(control)) list->OnClickCheck(list);
    if (auto* list = As<TListBox>(control)) list->OnClick(list);
    control.OnExit(&control);
}

// --- All option controls of a form ---

void CollectOptionControls(TOnSorguForm& form, TWinControl& parent, std::vector<OptionControl>& found) {
    const std::initializer_list<const TControl*> selectionEditors = {form.KisitPanel,    form.SahaLB,  form.KisitLB,
                                                                     form.SiralamaPanel, form.OrderLB, form.OrderSahaLB,
                                                                     form.ncOlcek,       form.tsGecmis};
    for (TControl* child : parent.Controls()) {
        auto* const control = dynamic_cast<TWinControl*>(child);
        if (!control || std::ranges::count(selectionEditors, control) > 0) continue;
        if (ValueOf(*control).is_null()) {
            CollectOptionControls(form, *control, found);
        } else if (!control->Name().isEmpty()) {
            const TComponent* const owner = control->Owner();
            found.push_back({(owner && owner != &form ? owner->Name() + u'.' : QString()) + control->Name(), control});
        }
    }
}

bool MayUserSet(const TOnSorguForm& form, const TWinControl& control) {
    for (const TControl* each = &control; each && each != &form; each = each->Parent()) {
        const auto* const page = dynamic_cast<const TTabSheet*>(each);
        const bool isShown = page ? page->TabVisible() : each->Visible() || form.IsHiddenByResource(*each);
        if (!isShown || !each->Enabled()) return false;
    }
    return true;
}

// --- Options and their initial values ---

Json ReadOptions(TOnSorguForm& form) {
    Json options = Json::object();
    for (const auto& [name, control] : OptionControlsOf(form)) options[name.toStdString()] = ValueOf(*control);
    return options;
}

Json InitialOptionsOf(const TOnSorguForm& form) {
    const QByteArray& proposed = form.InitialOptions;
    return proposed.isEmpty() ? Json::object() : Json::parse(proposed.begin(), proposed.end());
}

// Returns the stored options. A month, year, company or title that still had its initial value when it was saved gets
// the current initial value. A date stays as stored, unless the template has a rule for it.
Json RefreshInitialOptions(const TOnSorguForm& form, const Json& state) {
    Json options = state.at("Controls");
    const Json before = JsonMember(state, "Proposed", Json::object()), now = InitialOptionsOf(form);
    for (const auto& [name, proposal] : now.items())
        if (proposal.contains("Text") && before.contains(name) && options[name] == before[name])
            options[name] = proposal;
    return options;
}

void SetOptions(TOnSorguForm& form, const Json& values, bool raisesEvents) {
    for (const auto& [name, control] : OptionControlsOf(form)) {
        const Json value = JsonMember<Json>(values, name.toUtf8().constData());
        const Json before = ValueOf(*control);
        if (!value.is_object() || value == before || !MayUserSet(form, *control)) continue;
        // If the report refuses a value, such as a deleted code, the user is told and the other values are still set.
        Guarded([&, control = control] {
            SetValue(*control, value);
            if (raisesEvents && ValueOf(*control) != before) RaiseInputEvents(*control);
        });
    }
}

// --- Restrictions that a page adds when the user leaves it ---

ReportSelection CollectPageRestrictions(TOnSorguForm& form) {
    const auto putBack = qScopeGuard([&form, chosen = form.Data, heading = form.BaslikSaha->ItemIndex()] {
        form.Data = chosen;
        form.BaslikSaha->SetItemIndex(heading);
        form.ShowQueryState();
    });
    form.ClearRestrictions();
    form.ForgetUsersRestrictions();
    for (int i = 0; i < form.OnSorguPCont->PageCount(); ++i)
        if (TTabSheet* const page = form.OnSorguPCont->Page(i); page->TabVisible())
            Guarded([page] { page->OnExit(page); });
    return form;
}

// Returns the line of `other` that compares the same field in the same way; -1 if there is none.
int FindSameRestriction(const ReportSelection& other, const ReportSelection& own, int row) {
    for (int i = 0; other.GetSelectInfo(i) != ReportSelection::NoField; ++i)
        if (other.GetSelectInfo(i) == own.GetSelectInfo(row) &&
            other.GetSelectTypeInfo(i) == own.GetSelectTypeInfo(row))
            return i;
    return -1;
}

void ShowPage(TOnSorguForm& form, const QString& name) {
    auto* const page = dynamic_cast<TTabSheet*>(form.FindComponent(name));
    if (page && page->TabVisible() && page != form.tsGecmis) TurnToPage(form, *page);
}

void Read(TOnSorguForm& form, const Json& state) {
    // A link can read a template before the form has stored its initial options.
    if (form.InitialOptions.isEmpty()) form.InitialOptions = WriteOptions(form);
    // Switches the page first, because leaving a page makes its restrictions anew.
    ShowPage(form, JsonMemberText(state, "Page"));
    // Sets the options twice, because one may enable or fill another that comes before it.
    const Json options = RefreshInitialOptions(form, state);
    SetOptions(form, options, true);
    SetOptions(form, options, true);

    const ReportSelection made = CollectPageRestrictions(form);
    for (int key = TOnSorguForm::FirstArrayKey; key <= TOnSorguForm::LastArrayKey; ++key)
        form.SetData(key,
                     QByteArray::fromBase64(JsonMemberText(state.at("Data"), std::to_string(key).c_str()).toLatin1()));
    for (const int row : state.at("MadeByPages"))
        if (const int fresh = FindSameRestriction(made, form, row); fresh >= 0)
            form.SetSelectInfoDetail(row, made.GetSelectInfoDetail(fresh));
    form.SetData(TOnSorguForm::ScalesKey, JsonMemberText(state, "Scales"));
    form.BaslikSaha->SetItemIndex(JsonMember(state, "Heading", -1));
    form.ShowQueryState();
    // A line that a page has made still belongs to the page if the user has only changed its value.
    std::set<int> ofPages;
    for (int row = 0; row < form.KisitLB->Items()->Count(); ++row) {
        const int fresh = FindSameRestriction(made, form, row);
        form.SetAddedByUser(row, fresh < 0 || !ofPages.insert(fresh).second);
        form.SetChosenOnPage(row, !form.GetAddedByUser(row) && made.GetChosenOnPage(fresh));
    }
    SetOptions(form, options, false);  // again, for options that need a sorting or were overwritten by events
}

}  // namespace

// A window that is just opening, or was just covered by a dialog, doesn't have the keyboard focus yet. Its focused
// control then keeps the old page open, so the focus is removed first.
void TurnToPage(TOnSorguForm& form, TTabSheet& page) {
    form.OnSorguPCont->SetActivePage(&page);
    if (form.OnSorguPCont->ActivePage() == &page) return;
    form.SetActiveControl(nullptr);
    form.OnSorguPCont->SetActivePage(&page);
    form.OnSorguPCont->SetFocus();
}

bool IsDateControl(const TWinControl& control) {
    if (const auto* picker = dynamic_cast<const TDateTimePicker*>(&control))
        return picker->Kind() == TDateTimePicker::dtkDate;
    const auto* edit = dynamic_cast<const TCustomMaskEdit*>(&control);
    return edit && edit->EditMask().count(u'/') == 2;
}

std::vector<OptionControl> OptionControlsOf(TOnSorguForm& form) {
    std::vector<OptionControl> found;
    CollectOptionControls(form, form, found);
    return found;
}

QByteArray WriteOptions(TOnSorguForm& form) { return JsonText(ReadOptions(form)).toLatin1(); }

QByteArray WriteFormState(TOnSorguForm& form) {
    Json state = {{"Version", Version},
                  {"Page", form.OnSorguPCont->ActivePage()->Name()},
                  {"Scales", form.GetData(TOnSorguForm::ScalesKey).ToText()},
                  {"Heading", form.BaslikSaha->ItemIndex()},
                  {"Controls", ReadOptions(form)},
                  {"Proposed", InitialOptionsOf(form)},
                  {"MadeByPages", Json::array()}};
    for (int key = TOnSorguForm::FirstArrayKey; key <= TOnSorguForm::LastArrayKey; ++key)
        state["Data"][std::to_string(key)] = form.GetData(key).ToBytes().toBase64().toStdString();
    const ReportSelection made = CollectPageRestrictions(form);
    for (int row = 0; row < form.KisitLB->Items()->Count(); ++row)
        if (const int same = FindSameRestriction(made, form, row);
            same >= 0 && made.GetSelectInfoDetail(same) == form.GetSelectInfoDetail(row))
            state["MadeByPages"].push_back(row);
    return JsonText(state).toLatin1();
}

void ReadFormState(TOnSorguForm& form, const QByteArray& state) {
    const Json json = Json::parse(state.begin(), state.end(), nullptr, false);
    try {
        if (json.at("Version") == Version) return Read(form, json);
    } catch (const Json::exception&) {
    }
    RaiseWarning(
        u"Rapor taslağı açılamadı: bozulmuş ya da programın başka bir sürümüyle saklanmış. Seçimlerinizi "
        "yeniden girip taslağı yeniden saklayınız."_s);
}
