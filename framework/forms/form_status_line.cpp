#include "framework/forms/form_status_line.h"

#include "framework/controls/rehber_btn.h"
#include "framework/data/xquery.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/zelvar_grid.h"
#include "platform/controls/look.h"
#include "platform/controls/page_control.h"
#include "platform/controls/screen.h"
#include "platform/data/data_source.h"

namespace {
const QString OwnName = u"FormStatusLine"_s;
QString period;

bool SelectsRowBySpace(const TWinControl* control) {
    const auto* const grid = dynamic_cast<const TZelvarGrid*>(control);
    return grid && (grid->SourceQuery() || grid->OnDblClick) && grid->CanFocus();
}
}  // namespace

class TFormStatusLine::Listener : public TDataLink {
public:
    explicit Listener(TFormStatusLine& line) : line_(line) {}

private:
    void EditingChanged() override { line_.ShowState(); }
    void DataChanged(TField* field) override {
        if (const bool hadNote = !std::exchange(line_.note_, {}).isEmpty(); hadNote || !field) line_.ShowState();
    }

    TFormStatusLine& line_;
};

TFormStatusLine::TFormStatusLine(TBasisZelForm& form) : TStatusBar(&form), form_(form) {
    SetName(OwnName);
    SetParent(&form);
    for (int part = Company; part <= Keys; ++part) Panels()->Add()->SetWidth(0);
    for (int i = 0; i < form.ComponentCount(); ++i)
        if (auto* source = dynamic_cast<TDataSource*>(form.Component(i)))
            listeners_.emplace_back(std::make_unique<Listener>(*this))->SetDataSource(source);
    ShowState();
}

TFormStatusLine::~TFormStatusLine() = default;

TFormStatusLine* TFormStatusLine::Of(const TBasisZelForm& form) {
    return dynamic_cast<TFormStatusLine*>(form.FindComponent(OwnName));
}

void TFormStatusLine::ShowNote(const TBasisZelForm& form, const QString& note) {
    TFormStatusLine* const line = Of(form);
    if (!line) return;
    line->note_ = note;
    line->ShowState();
    line->Repaint();
}

void TFormStatusLine::SetPeriod(const QString& text) {
    if (std::exchange(period, text) == text) return;
    for (const TForm* form : Screen().Forms())
        if (auto* line = dynamic_cast<TFormStatusLine*>(form->FindComponent(OwnName))) line->ShowState();
}

void TFormStatusLine::ShowState() {
    if (IsDestroying() || form_.IsDestroying() || !ThreadSession) return;
    SetText(Company, ThreadSession->Sirk_Adi());
    SetText(Period, period);
    // The state is empty while another window has the navigator. Nothing is entered here then, so the old text stays.
    if (const QString state = RecordState(); !state.isEmpty()) SetText(Record, state);
    SetText(Keys, note_.isEmpty() ? KeyHints() : note_);
}

// A part never gets narrower, so that the others don't move all the time.
void TFormStatusLine::SetText(Part part, const QString& text) {
    TStatusPanel& panel = *Panels()->Item(part);
    const int width = text.isEmpty() ? 0 : form_.TextWidth(text) + Look::PairGap;
    if (panel.Text().isEmpty() || width > panel.Width()) panel.SetWidth(width);
    if (text != panel.Text()) panel.SetText(text);
}

const TXQuery* TFormStatusLine::NavigatedQuery() const {
    const TBasGFrmDM* const module = form_.GetMainForm();
    const TXQuery* const record = module ? module->GlobInQ() : nullptr;
    return record && record->Owner() == &form_ && record->Active() ? record : nullptr;
}

bool TFormStatusLine::IsNewRecord() const {
    const TXQuery* const record = NavigatedQuery();
    return record && record->State() == TDataSetState::Insert;
}

QString TFormStatusLine::RecordState() const {
    const TXQuery* const record = NavigatedQuery();
    if (!record) return {};
    if (IsNewRecord()) return u"Yeni kayıt"_s;
    // A query without rows is in state Insert until its first row is saved, so only state Edit counts as a change here.
    const bool isChanged = record->State() == TDataSetState::Edit || std::ranges::any_of(listeners_, [](auto& link) {
                               return link->DataSource() && link->DataSource()->State() == TDataSetState::Edit;
                           });
    return isChanged ? u"Değişti, kaydedilmedi"_s : u"Kayıtlı"_s;
}

// A new record has no next one, so the hint shows how to reach the list of stored records.
QString TFormStatusLine::MovingKeyHint() const {
    if (SelectsRowBySpace(form_.ActiveControl())) return u"Boşluk: satırı seç"_s;
    if (!form_.EnableDbNavigationMenu()) return {};
    if (!IsNewRecord()) return u"PgUp, PgDn: önceki, sonraki kayıt"_s;
    return std::ranges::any_of(form_.TabControls(), SelectsRowBySpace) ? u"Ctrl+G: liste"_s : QString();
}

QString TFormStatusLine::KeyHints() const {
    QStringList keys;
    if (const QString moving = MovingKeyHint(); !moving.isEmpty()) keys.append(moving);
    if (TPageControl::FindForCtrlTab(form_, form_.ActiveControl())) keys.append(u"Ctrl+Tab: sonraki sayfa"_s);
    if (form_.ActiveControl() && TRehberBtn::FindButtonOf(*form_.ActiveControl())) keys.append(u"Alt+↓: rehber"_s);
    return keys.join(u"     "_s);
}

#include "moc_form_status_line.cpp"
