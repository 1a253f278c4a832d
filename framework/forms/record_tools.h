#pragma once

#include "framework/controls/form_link.h"

class TBasisZelForm;

// The functions of the tool buttons. They work on the record that a form shows and identify it by GetLogKeyData().

// Creates a link to the record. With `aWithClipboard` the link is also copied as an address that the suite's programs
// can open, and the user is told.
std::unique_ptr<TZelFormLink> GenerateLink(const TBasisZelForm& form, bool aWithClipboard);
void LogAc(const TBasisZelForm& form);  // opens the record's change log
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
// The part of the suite that stores tags registers its wizard here.
inline std::function<void(TBasisZelForm& form, const TagSubject& subject)> ShowTagWizard;
