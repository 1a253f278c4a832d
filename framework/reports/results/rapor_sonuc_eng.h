#pragma once

#include <vector>

#include "platform/runtime/date_time.h"

class IRaporBook;

struct TRaporSonuc {
    int INCKEYNO = 0;
    TDateTime RAPOR_TARIHI = 0;
    QString RAPOR_ACIKLAMA;
    QString RAPOR_GUID;  // names its file
    int RAPOR_TIPI = 0;  // 0 for the classic book
    int TASLAKID = 0;
};

// The finished reports that the session's user keeps of one program and template, in the company's folder for them.
class TRaporSonucEng {
public:
    // Without a book nothing is saved. A template below 1 is none; -1 is the session's module or program.
    TRaporSonucEng(IRaporBook* book, int taslakId, int module = -1, int program = -1);

    const std::vector<TRaporSonuc>& RaporList() const { return list_; }  // the oldest first
    QString FileOf(const TRaporSonuc& result) const;

    // Both are false when they fail. Beyond the company's limit the oldest result goes.
    bool SaveRapor(const QString& description);
    bool RemoveRapor(const QString& guid);

private:
    IRaporBook* book_;
    int template_, module_, program_;
    int limit_ = 0;
    QString folder_;
    std::vector<TRaporSonuc> list_;
};
