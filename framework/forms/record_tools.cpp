#include "framework/forms/record_tools.h"

#include "framework/controls/form_link_factory.h"
#include "framework/data/sql.h"
#include "framework/forms/belge_kilitleme_ayarlari.h"
#include "framework/foundation/not_installed.h"
#include "framework/foundation/right_requests.h"
#include "framework/foundation/text_routines.h"
#include "platform/controls/clipboard.h"
#include "platform/runtime/code_page.h"

namespace {

enum Text { TagsText = -6133, NoRecordToTagText = -6135, LinkCopiedText = -6156, NoRecordToLockText = -6314 };

bool HasRecord(const TBasisZelForm& form) { return !form.GetLogKeyData().join(QString()).isEmpty(); }

}  // namespace

std::unique_ptr<TZelFormLink> GenerateLink(const TBasisZelForm& form, bool aWithClipboard) {
    const TZelLinkAction action = TZelFormlinkFactory::GetLinkAction(form.ZelMdlNo(), form.ZelPrgNo());
    std::unique_ptr<TZelFormLink> link = TZelFormlinkFactory::GetZelLink(action, form.GetLogKeyData());
    link->Description = form.Caption();
    if (!aWithClipboard || !HasRecord(form) || !link->isValid()) return link;
    if (link->EmptyLink()) {
        ShowMessageBox(u"Bu penceredeki kayıtların bağlantısı kopyalanamaz."_s, InformationMessage);
        return link;
    }
    Clipboard().SetAsText(u"zelvarapp://"_s + QString::fromLatin1(Encode(link->ToJsonFull()).toBase64()));
    ShowMessageBox(FormatText(GetTextById(LinkCopiedText), {link->Item(0)->CtrlValue}), InformationMessage);
    return link;
}

void LogAc(const TBasisZelForm& form) {
    const QStringList key = form.GetLogKeyData();
    const QStringList report{DateToText(EncodeDate(1900, 1, 1)),
                             DateToText(EncodeDate(2078, 12, 31)),
                             u"1"_s,
                             QString::number(form.GetSessionModulNo()),
                             QString::number(form.GetSessionProgramNo()),
                             key.contains(QString()) ? u"0"_s : u"1"_s};
    TZelFormlinkFactory::GetZelLink(ActBelgeBazindaLogRaporu, report + key)->LinkExecute();
}

void ShowLockSettings(TBasisZelForm& form) {
    if (!HasRecord(form) || !form.ValidateLogKeyData()) {
        ShowMessageBox(GetTextById(NoRecordToLockText), InformationMessage);
        return;
    }
    const std::unique_ptr<TFrmBelgeKilitlemeAyarlari> window(
        CreateComponent<TFrmBelgeKilitlemeAyarlari>(form, form.GetSessionModulNo(), form.GetSessionProgramNo()));
    window->ShowModal();
}

void DeleteLockedDataInfo(const TBasisZelForm& form) {
    UnlockData(form.GetSessionModulNo(), form.GetSessionProgramNo(), JoinLinkData(form.GetLogKeyData()));
}

std::vector<TTagMasterTableDataArrayDetail> GetTagMasterTableData(const TBasisZelForm& form) {
    std::vector<TTagMasterTableDataArrayDetail> tables;
    for (const TXQuery& row : Rows(Sql(u"SELECT DISTINCT MM.TABLENAME,MM.VIEWNAME\nFROM HASHTAGTABLEVIEW_MAPPING MM\n"
                                       "WHERE MM.MODUL_NO=%1 AND MM.PROGRAM_NO=%2",
                                       form.ZelMdlNo(), form.ZelPrgNo())))
        tables.push_back({row.Field(0)->AsString(), row.Field(1)->AsString()});
    return tables;
}

void ShowTagEditor(TBasisZelForm& form, TagKind ATagType) {
    TagSubject subject{.module = form.ZelMdlNo(), .program = form.ZelPrgNo(), .kind = ATagType};
    if (ATagType == TagKind::OfForm) {
        subject.caption = form.Caption();
    } else if (HasRecord(form) && form.ValidateLogKeyData()) {
        subject.keyData = form.GetLogKeyData();
        subject.tables = GetTagMasterTableData(form);
    } else {
        ShowMessageBox(GetTextById(NoRecordToTagText), InformationMessage);
        return;
    }
    if (!ShowTagWizard) return ShowNotInstalled(GetTextById(TagsText));
    ShowTagWizard(form, subject);
}
