/*
 * Builds a tool bar for a form and passes its clicks on to the form's data module, without
 * touching any records itself. A button's number is its position in buttons_, and HintTexts,
 * hasUse_ and the button's Tag go by the same number, so a change of order must be made in all of
 * them. AfterConstruction fills buttons_, which the methods that enable or show buttons depend on.
 */
#include "framework/forms/zelvar_form_navigator.h"

#include "framework/controls/resource_images.h"
#include "framework/controls/zel_label.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"
#include "framework/forms/zelvar_form_navigator.form.inc"

namespace {

// The text numbers of the hints, in the order of the buttons. Negative numbers are texts that all modules share.
constexpr int HintTexts[] = {-30,   -31,  -32,   -33,   -34,   -35,   -36,   -37,
                             -1550, -853, -1648, -5015, -6155, -6197, -6148, -6514};

// The keys of the first eight buttons. TBasGFrmDM::OnChildFormKeyDown handles them.
constexpr QStringView Keys[] = {u"Ctrl+Home", u"PgUp", u"PgDn", u"Ctrl+End", u"F8", u"F7", u"F5", u"F6"};

// A name of 60 characters is shown as its first 50 and " ...", while one of exactly 50 stays
// whole.
constexpr int LongestCompanyName = 50;

}  // namespace

// The form owns both the panel and the bar. ButtonClick relies on this, as it finds the data
// module through the bar's owner.
TZelvarFormNavigator* TZelvarFormNavigator::CreateInstance(TWinControl* AnOwner) {
    auto* const panel = new TPanel(AnOwner);
    panel->SetName(u"pnlNavFrame"_s);
    panel->SetParent(AnOwner);
    panel->SetAlign(alTop);
    panel->Hide();
    auto* const bar = CreateComponent<TZelvarFormNavigator>(AnOwner);
    bar->SetParent(panel);
    bar->SetAlign(alClient);
    return bar;
}

void TZelvarFormNavigator::AfterConstruction() {
    TFrame::AfterConstruction();
    ZelvarResourceObj().GetImageList(*imNavigation16, u"NAVIGATION"_s, -1);
    tbDbNav->SetImages(imNavigation16);
    PrepareButtons();
    // Without a session the texts of info_ stay empty.
    if (ThreadSession) ReadSession();
}

void TZelvarFormNavigator::SetButtonEnable(int AButtonType, bool AEnable) {
    // A number out of range raises std::out_of_range; a negative one does too, since the cast
    // turns it into a huge index.
    buttons_.at(size_t(AButtonType))->SetEnabled(AEnable);
}
void TZelvarFormNavigator::SetButtonVisible(int AButtonType, bool AVisible) {
    buttons_.at(size_t(AButtonType))->SetVisible(AVisible);
}

void TZelvarFormNavigator::ShowButton(int kind, bool enabled, bool visible) {
    bool& hasUse = hasUse_.at(size_t(kind));
    // Once set, the flag stays. A button outside the fixed group that arrives disabled is hidden;
    // after it has been enabled once, disabling it only greys it out.
    hasUse = hasUse || enabled || kind <= NavLast || kind == NavPost || kind == NavCancel;
    SetButtonEnable(kind, enabled);
    SetButtonVisible(kind, visible && hasUse);
}

std::vector<TToolButton*> TZelvarFormNavigator::ToolsWithoutKey() const {
    std::vector<TToolButton*> tools(buttons_.begin() + NavUser, buttons_.end());
    std::erase(tools, ToolBtnLastValue);  // this one has the key Ctrl+Right
    return tools;
}

void TZelvarFormNavigator::PrepareButtons() {
    // The order must match HintTexts and, for the first eight, Keys.
    buttons_ = {ToolBtnFirst,  ToolBtnPrior,     ToolBtnNext,       ToolBtnLast,
                ToolBtnInsert, ToolBtnDelete,    ToolBtnPost,       ToolBtnCancel,
                ToolBtnUser,   ToolBtnLastValue, ToolBtnLog,        ToolBtnTag,
                ToolBtnLink,   ToolBtnLock,      ToolBtnDataImport, ToolBtnDataVisualization};
    for (size_t kind = 0; kind < buttons_.size(); ++kind) {
        TToolButton& button = *buttons_[kind];
        button.Tag = qint64(kind);
        button.Hint = GetIdText(HintTexts[kind]);
        if (kind < std::size(Keys)) {
            const QString key = u" (%1)"_s.arg(Keys[kind]);
            // The key goes where the user will see it: a button captioned "X" with the key F8
            // becomes "X (F8)", and one without a caption gets the key in its hint.
            button.Caption().isEmpty() ? void(button.Hint += key) : button.SetCaption(button.Caption() + key);
        }
        button.OnClick = Event(this, &TZelvarFormNavigator::ButtonClick);
    }
    SetButtonEnable(NavImport, false);
}

void TZelvarFormNavigator::ReadSession() {
    const TBasisClass& session = *ThreadSession;
    const bool isOracle = session.DataBaseType() == dtOracle;
    const QString name = session.Sirk_Adi();
    // On Oracle the user name stands for the database, because there it names the schema that
    // holds the tables.
    info_ = {.DbType = isOracle ? u"ORACLE"_s : u"MSSQL"_s,
             .DataBaseName = (isOracle ? session.DB_UserName() : session.DataBaseName()).left(20),
             .CompanyName = name.size() > LongestCompanyName ? name.left(LongestCompanyName) + u" ..."_s : name,
             .ZelvarGetValue = session.GetValue().left(20)};
}

void TZelvarFormNavigator::ButtonClick(TObject* sender) {
    // If the owner has no data module, the click has no effect.
    if (TBasGFrmDM* module = TZelvarMainFormDispatcher::GetBasGFrm(Owner()))
        module->Post(HostMessage::NavigatorClick, HandleOf(sender));
}

#include "moc_zelvar_form_navigator.cpp"
