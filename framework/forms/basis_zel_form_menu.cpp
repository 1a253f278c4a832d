// The commands that the suite adds to the menu of every window.

#include "framework/controls/control_text.h"
#include "framework/controls/resource_images.h"
#include "framework/data/user_rights.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/forms/form_status_line.h"
#include "framework/forms/form_tools.h"
#include "framework/forms/form_voucher.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/record_tools.h"
#include "framework/forms/zelvar_form_navigator.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/foundation/zel_profiler.h"
#include "platform/components/messages.h"
#include "platform/controls/edit.h"
#include "platform/controls/image_list.h"
#include "platform/controls/menu.h"
#include "platform/controls/tool_bar.h"
#include "platform/runtime/string_list.h"

namespace {

// Fills the window menu with the commands that the session, the user's rights and the product
// allow, and carries them out. AddWindowCommands builds the menu once per form, and later calls
// only refresh the caption of the operation type. A click sends the command's code to the form as
// WM_SYSCOMMAND, and RunWindowCommand turns such codes into actions. The navigator's tools are
// different: their items click the button directly and take its state whenever the menu opens.
enum Text {
    NavigatorText = -4,
    VoucherText = -1352,
    PrintListText = -1968,
    ScriptDesignerText = -2443,
    SecurityText = -2444,
    TagsText = -6133,
    OperationTypeText = -7228,
};

bool MaySeeVouchers() {
    constexpr int accounting = 12, vouchers = 4;
    // The user's right is looked up only if IsMuhEnteg() holds.
    return IsMuhEnteg() && CheckUserRight(accounting, vouchers, ViewOperation, 0, false, false, {});
}

void PickCurrency(const TBasGFrmDM* module) {
    ShowCurrencyLookup();
    // The lookup leaves its choice in ThreadLastValue, so it must run first. Without a module or
    // an active form the choice goes nowhere.
    if (const TForm* form = module ? module->GetActiveForm() : nullptr)
        SetControlText(form->ActiveControl(), ThreadLastValue);
}

TMenuItem* AddItem(TPopupMenu& menu, const QString& caption) {
    // The menu owns the item and frees it, so callers must not delete it.
    auto* item = new TMenuItem(&menu);
    item->SetCaption(caption);
    menu.Items()->Add(item);
    return item;
}

}  // namespace

void TBasisZelForm::DrawZelvarSystemMenu() {
    const ProfiledSection section(u"TBasisZelForm.DrawZelvarSystemMenu");
    // The message is posted, so the caller goes on before the menu is handled.
    Post(FormMessage::WindowMenu);
}

void TBasisZelForm::AddWindowCommands() {
    // The session is tested before the flag is set. A call that comes too early therefore does not
    // use up the one chance to build the menu.
    if (!ThreadSession || std::exchange(hasWindowCommands_, true)) return UpdateOperationTypeCaption();
    const TBasisClass& session = *ThreadSession;
    const bool owned = dynamic_cast<TBasGFrmDM*>(Owner());
    const auto line = session.ZelvarPrg();

    if (owned && navigator_) {
        AddWindowCommand(wcNavigator, GetIdText(NavigatorText));
        AddNavigatorTools();
    }
    if (session.ZFDVarMi() && ZFDUygulanacak()) {
        // An administrator gets a command for the form. For other users ShowZFDForm runs at once,
        // with false instead of true.
        if (session.AdminMi())
            AddWindowCommand(wcSecurity, GetIdText(SecurityText), u"ZFD"_s);
        else
            ShowZFDForm(*this, false);
    }
    if (session.ScriptDesignSystem() && ScriptUygulanacak()) {
        AddWindowCommand(wcScriptDesigner, GetIdText(ScriptDesignerText), u"ZELVARSCRIPT"_s);
        // An administrator who holds Shift turns scripts off for this form, which IsScriptEnabled
        // then reports. The designer's command has already been added by then, so it stays within
        // reach.
        SetScriptUygulanacak(!IsAdminShiftDown());
    }
    if (SupportsIIntegration(*this) && MaySeeVouchers())
        AddWindowCommand(wcVoucher, GetIdText(VoucherText), u"YEVMIYE"_s);
    // The commands below are only for forms that belong to a module.
    if (!owned) return;

    if (line == npProf && session.Otomatik_Islem_Tipi() == u'E') {
        // The item starts without a caption, because UpdateOperationTypeCaption finds it through
        // operationTypeItem_ and can fill it only after this assignment.
        operationTypeItem_ = AddWindowCommand(wcOperationType, {});
        UpdateOperationTypeCaption();
    }
    if (line == npProf || line == npMirvalen) AddWindowCommand(wcCurrency, u"Döviz Rehberi"_s);
    // Whether there is a print list is asked once, when the menu is built. RunWindowCommand asks
    // again before it shows one.
    if (line < npIsletme && !IsProductId2() && IsApprovedVersionAtLeast(3, 0, 6))
        AddWindowCommand(wcPrintList, GetIdText(PrintListText), u"BASIMBILGI"_s)->SetEnabled(bool(BasimListesi()));
    AddWindowCommand(wcTags, GetIdText(TagsText));
    if (IsDevelopmentCustomer()) AddWindowCommand(wcUnitName, u"ShowUnitname"_s);
}

// Adds the navigator buttons that have no key to the window menu, so that they can be used without a mouse.
void TBasisZelForm::AddNavigatorTools() {
    std::vector<std::pair<TMenuItem*, TToolButton*>> tools;
    for (TToolButton* const button : navigator_->ToolsWithoutKey()) {
        TMenuItem* const item = AddItem(WindowMenu(), button->Hint);
        // The handler keeps a plain pointer, so the button must live as long as the menu item.
        item->OnClick = [button](TObject*) { button->Click(); };
        tools.emplace_back(item, button);
    }
    // The handler takes its own copy of the list, since the local one ends with this method. A
    // tool that is hidden or disabled at that moment is left out of the menu.
    WindowMenu().OnPopup = [this, tools](TObject*) {
        UpdateOperationTypeCaption();
        for (const auto& [item, button] : tools) item->SetVisible(button->Visible() && button->Enabled());
    };
}

TMenuItem* TBasisZelForm::AddWindowCommand(WindowCommand command, const QString& caption, const QString& image) {
    TPopupMenu& menu = WindowMenu();
    // The navigator and the status line show this menu, too, because the form may have a popup menu of its own, and
    // many desktops use Alt+Space themselves.
    if (navigator_) navigator_->Parent()->SetPopupMenu(&menu);
    if (TFormStatusLine* const line = TFormStatusLine::Of(*this)) line->SetPopupMenu(&menu);
    // Each command brings its own separator, even the first one.
    AddItem(menu, u"-"_s);
    TMenuItem* const item = AddItem(menu, caption);
    item->Tag = command;
    // The click goes through the form's message handling instead of calling RunWindowCommand
    // directly.
    item->OnClick = [this, command](TObject*) { Perform(WM_SYSCOMMAND, command); };
    if (image.isEmpty()) return item;
    // The image list is made for the first command with an image, and the menu owns it.
    if (!menu.Images()) menu.SetImages(new TImageList(&menu));
    item->ImageIndex = menu.Images()->Add(ZelvarResourceObj().GetBitMap(image));
    return item;
}

void TBasisZelForm::UpdateOperationTypeCaption() {
    if (!operationTypeItem_) return;
    // IntegrationRefCode takes precedence over the common type. With the caption "Type" and the
    // code "A1" the item reads "Type (A1)", and without a code just "Type".
    const QString type = IntegrationRefCode.isEmpty() ? OrtakIslemTipi() : IntegrationRefCode;
    const QString caption = GetIdText(OperationTypeText);
    operationTypeItem_->SetCaption(type.isEmpty() ? caption : u"%1 (%2)"_s.arg(caption, type));
}

void TBasisZelForm::RunWindowCommand(int command) {
    switch (command) {
        case wcSecurity:
            if (Session().AdminMi()) ShowZFDForm(*this, true);  // checked here because scripts can send any command
            return;
        case wcScriptDesigner: return OpenScriptDesigner(*this);
        case wcKeyControls: return SetCaption(keyControls_->Text());
        case wcVoucher:
            // The voucher opens only if one is found for the form's current record key.
            if (FindMuhFisByEntRefKey(GetFormEntRefKey(*this))) OpenFormMuhFis(*this);
            return;
        case wcLookupCondition: return OpenRehberKosul(*this);
        case wcProgramOfModule:
            if (TBasGFrmDM* module = GetMainForm()) PostTo(module->Handle(), HostMessage::ProgramCommand, 1, program_);
            return;
        // The dialog can change the type, so the menu is drawn again after it, not before.
        case wcOperationType: ShowIntegrationRefDialog(); return DrawZelvarSystemMenu();
        case wcCurrency: return PickCurrency(GetMainForm());
        case wcNavigator:
            if (EnableDbNavigationMenu()) SetNavigatorVisible(!IsNavigatorVisible());
            return;
        case wcPrintList:
            if (const auto design = BasimListesi()) ShowPrintList(design->kind, design->key);
            return;
        case wcUnitName:
            ShowMessageBox(u"%1\r\n%2 %3"_s.arg(ClassName()).arg(GetSessionModulNo()).arg(GetSessionProgramNo()),
                           InformationMessage);
            return;
        case wcTags: return ShowTagEditor(*this, TagKind::OfForm);
        case wcLookupWizard: return OpenRehberCustomizationWizard(*this);
        // Codes that are not listed here are ignored.
        default: return;
    }
}

void TBasisZelForm::DoClipboardCommand(ClipboardCommand Kind) {
    // If the active control is not an edit, or there is none, the command does nothing.
    auto* const edit = dynamic_cast<TCustomEdit*>(ActiveControl());
    if (!edit) return;
    switch (Kind) {
        // Cut and Copy take the whole text, whatever the user has selected. Paste does not select
        // first, so it replaces only the current selection.
        case ClipboardCommand::Cut: edit->SelectAll(); return edit->CutToClipboard();
        case ClipboardCommand::Copy: edit->SelectAll(); return edit->CopyToClipboard();
        case ClipboardCommand::Paste: return edit->PasteFromClipboard();
        case ClipboardCommand::Undo: return edit->Undo();
    }
}
