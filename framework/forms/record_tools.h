#pragma once

#include "framework/controls/form_link.h"

class TBasisZelForm;

// What the tool buttons do with the record that a form shows, which they know by its GetLogKeyData.

// With the clipboard the link is copied as an address that the suite's programs open, and the user is told.
std::unique_ptr<TZelFormLink> GenerateLink(const TBasisZelForm& form, bool aWithClipboard);
void LogAc(const TBasisZelForm& form);  // its change log
void ShowLockSettings(TBasisZelForm& form);
void DeleteLockedDataInfo(const TBasisZelForm& form);

enum class TagKind { OfRecord, OfForm };
void ShowTagEditor(TBasisZelForm& form, TagKind ATagType);

struct TTagMasterTableDataArrayDetail {
    QString TableName;
    QString ViewName;
};
std::vector<TTagMasterTableDataArrayDetail> GetTagMasterTableData(const TBasisZelForm& form);

// What is to be tagged: a record by its key and its tables, a form by its caption.
struct TagSubject {
    int module = 0;
    int program = 0;
    TagKind kind = TagKind::OfRecord;
    QStringList keyData;
    std::vector<TTagMasterTableDataArrayDetail> tables;
    QString caption;
};
// Whoever keeps tags enters his wizard here.
inline std::function<void(TBasisZelForm& form, const TagSubject& subject)> ShowTagWizard;
