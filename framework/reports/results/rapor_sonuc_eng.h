#pragma once

#include <vector>

#include "platform/runtime/date_time.h"

class IRaporBook;

struct TRaporSonuc {
    int INCKEYNO = 0;
    TDateTime RAPOR_TARIHI = 0;
    QString RAPOR_ACIKLAMA;
    QString RAPOR_GUID;  // name of its file, without the ending
    int RAPOR_TIPI = 0;  // 0 for the classic book
    int TASLAKID = 0;
};

// The saved reports of the session's user for one program and template. Their files are in the company's folder for
// results.
class TRaporSonucEng {
public:
    // Without a book, SaveRapor saves nothing. A template number below 1 means no template. A module or program of -1
    // means that of the session.
    TRaporSonucEng(IRaporBook* book, int taslakId, int module = -1, int program = -1);

    const std::vector<TRaporSonuc>& RaporList() const { return list_; }  // the oldest first
    QString FileOf(const TRaporSonuc& result) const;

    // Both return false on failure. If there are more results than the company allows, saving deletes the oldest one.
    bool SaveRapor(const QString& description);
    bool RemoveRapor(const QString& guid);

private:
    IRaporBook* book_;
    int template_, module_, program_;
    int limit_ = 0;
    QString folder_;
    std::vector<TRaporSonuc> list_;
};
