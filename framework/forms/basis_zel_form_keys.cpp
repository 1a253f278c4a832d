// The keys that every window of the suite understands.

#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/messages.h"
#include "platform/components/type_info.h"
#include "platform/controls/application.h"
#include "platform/controls/memo.h"
#include "platform/controls/screen.h"
#include "platform/runtime/handles.h"

void TBasisZelForm::KeyDown(quint16& key, TShiftState shift) {
    TForm::KeyDown(key, shift);
    if (Name() == u"FrmKarekodBarkod") return;  // a scanner types there
    if (key) HandleKey(key, shift);
    if (auto* module = dynamic_cast<TBasGFrmDM*>(Owner()); module && key) module->OnChildFormKeyDown(key, shift, *this);
}

void TBasisZelForm::HandleKey(quint16& key, TShiftState shift) {
    const qint32 host = ThreadSession ? ThreadSession->MainFormHandle() : 0;
    auto* module = dynamic_cast<TBasGFrmDM*>(Owner());
    const bool isDigit = key >= '0' && key <= '9';
    TWinControl* const control = ActiveControl();
    const bool hasText = control && IsPublished(control, u"Text");
    constexpr int shortestCode = 5;

    if (shift.ctrl && shift.alt) {
        if (key == 'M') PostTo(host, HostMessage::HostKeys);
        return;
    }
    if (shift.ctrl && shift.shift) return;
    if (shift.alt) {
        if (isDigit) PostTo(host, HostMessage::HostKeys, 2, key);
        return;
    }
    if (shift.ctrl) {
        if (key == Key::Return && hasText)
            SetPropertyValue(control, u"Text", PadLeft(PropertyValue(control, u"Text").ToText(), shortestCode, u'0'));
        if (key == Key::Left) SendTo(host, HostMessage::HostShortCut, 1);
        if (isDigit && module && ThreadSession && ThreadSession->ZelvarPrg() < npIsletme)
            PostTo(module->Handle(), HostMessage::SpecialLookup, key, HandleOf(this));
        if (key == 'G') {
            CallSelectGridComponent(this);
            key = Key::None;
        }
        if (key == 'K' && module && hasText) {
            Session().InternalOpenMasterCard(PropertyValue(control, u"Text").ToText());
            key = Key::None;
        }
        if (key == Key::F2 && control) CallTriggerSpeedButton(this);
        return;
    }
    if (!shift.NoKeys()) return;
    switch (key) {
        case Key::Return:
            if (ThreadSession && ThreadSession->EnterSupport() == u'E' && !dynamic_cast<TCustomMemo*>(control))
                SelectNext(control, true);
            return;
        case Key::Escape:
            if (Application().MainForm() != this) Close();
            return;
        case Key::F1: return CallShowZelvarHelp({.control = control}, this, ZelMdlNo(), ZelPrgNo());
        case Key::F4: SendTo(host, HostMessage::HostShortCut, 0); return;
        default: return;
    }
}
