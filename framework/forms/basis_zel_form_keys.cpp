// The keys that every window of the suite understands.

#include "framework/controls/control_text.h"
#include "framework/controls/rehber_btn.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/form_test_file.h"
#include "framework/forms/form_tools.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/program_help.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "platform/components/messages.h"
#include "platform/components/type_info.h"
#include "platform/controls/application.h"
#include "platform/controls/combo_box.h"
#include "platform/controls/memo.h"
#include "platform/controls/screen.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/handles.h"

namespace {

bool IsDigit(quint16 key) { return key >= '0' && key <= '9'; }
qint32 SessionWindow() { return ThreadSession ? ThreadSession->MainFormHandle() : 0; }

// Adds the leading zeros of a code, because users type codes without them.
void FillWithZeros(TWinControl* control) {
    constexpr int shortestCode = 5;
    if (!control || !IsPublished(control, u"Text")) return;
    try {
        SetPropertyValue(control, u"Text", PadLeft(PropertyValue(control, u"Text").ToText(), shortestCode, u'0'));
    } catch (const Exception&) {
        // the control refuses such a text and keeps its own
    }
}

// Brings the window to the front that was there longest ago.
void ActivateNextChild() {
    const std::vector<TForm*>& forms = Screen().Forms();
    const auto next = std::find_if(forms.rbegin(), forms.rend(), [](const TForm* form) {
        return form->Visible() && form->FormStyle() == TForm::fsMDIChild;
    });
    if (next != forms.rend()) (*next)->BringToFront();
}

}  // namespace

void TBasisZelForm::KeyDown(quint16& key, TShiftState shift) {
    TForm::KeyDown(key, shift);
    if (Name() == u"FrmKarekodBarkod") return;  // a scanner types here, so its keys are no commands
    auto* const module = dynamic_cast<TBasGFrmDM*>(Owner());
    const bool isCtrlShift = shift.ctrl && shift.shift && !shift.alt;
    if (isCtrlShift && key == Key::F12 && module) {
        WriteTestFileIfEnabled(*this);
    } else {
        if (key) HandleKey(key, shift);
        if (key && module) module->OnChildFormKeyDown(key, shift, *this);
    }
    if (isCtrlShift && !WritesTestFiles() && ClassName() != u"TRaporForm")
        SendTo(SessionWindow(), HostMessage::CtrlShiftHeld);
}

// Characters such as @ and { are also typed with Ctrl and Alt. So a key with both counts neither as a Ctrl command nor
// as an Alt command.
void TBasisZelForm::HandleKey(quint16& key, TShiftState shift) {
    if (shift.ctrl && shift.alt) {
        if (key == 'M') PostTo(SessionWindow(), HostMessage::HostKeys);
        return;
    }
    if (shift.alt && IsDigit(key)) PostTo(SessionWindow(), HostMessage::HostKeys, 2, key);
    if (shift.ctrl && !shift.shift) HandleControlKey(key);
    TWinControl* const control = ActiveControl();
    // Alt+Down opens the look-up, too, because some desktops use Ctrl+F2 themselves. A combo box opens its own list
    // with this key.
    if (shift.alt && key == Key::Down && control && !dynamic_cast<TCustomComboBox*>(control) &&
        TRehberBtn::FindButtonOf(*control)) {
        CallTriggerSpeedButton(this);
        key = Key::None;
    }
    if (!shift.HasNoModifiers()) return;
    switch (key) {
        case Key::Return:
            if (ThreadSession && ThreadSession->EnterSupport() == u'E' && !dynamic_cast<TCustomMemo*>(control))
                SelectNext(control, true);
            return;
        case Key::Escape:
            if (auto* combo = dynamic_cast<TCustomComboBox*>(control); combo && combo->DroppedDown()) {
                combo->SetDroppedDown(false);
            } else if (Application().MainForm() != this) {
                key = Key::None;  // if the form stays open, the edit must not undo the typed text
                Close();
            }
            return;
        case Key::F1: return ShowProgramHelp({.control = control});
        case Key::F4: SendTo(SessionWindow(), HostMessage::HostShortCut, 0); return;
        default: return;
    }
}

void TBasisZelForm::HandleControlKey(quint16& key) {
    auto* const module = dynamic_cast<TBasGFrmDM*>(Owner());
    const bool isChild = FormStyle() == fsMDIChild;
    if (IsDigit(key) && module && ThreadSession && ThreadSession->ZelvarPrg() < npIsletme)
        PostTo(module->Handle(), HostMessage::SpecialLookup, key, HandleOf(this));
    switch (key) {
        case Key::Return: return FillWithZeros(ActiveControl());
        case Key::Left: SendTo(SessionWindow(), HostMessage::HostShortCut, 1); return;
        case Key::F2:
            if (ActiveControl()) CallTriggerSpeedButton(this);
            return;
        case 'G': CallSelectGridComponent(this); break;
        case 'J':
            if (!ActiveControl() || !IsApprovedVersionAtLeast(5, 0, 2)) return;
            OpenPalvine(*this);
            break;
        case 'K':
            if (!module) return;
            Session().InternalOpenMasterCard(GetActiveControlText());
            break;
        case Key::F4:
            if (!isChild) return;
            Close();
            break;
        case Key::F6:
            if (!isChild) return;
            ActivateNextChild();
            break;
        default: return;
    }
    key = Key::None;
}

// An edit answers Enter with a beep, which the program's settings can turn off here. A memo needs Enter to begin a new
// line.
void TBasisZelForm::KeyPress(QChar& key) {
    TForm::KeyPress(key);
    if (key == u'\r' && ThreadSession && !ThreadSession->MessageBeep() &&
        !dynamic_cast<TCustomMemo*>(ActiveControl()) && ReadPrgParamFlag(u"GENEL"_s, u"ENTER_UYARI_SESI_KAPANSIN"_s))
        key = QChar();
}
