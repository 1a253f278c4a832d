#pragma once

#include "platform/runtime/date_time.h"
#include "platform/services/xml.h"

// The file that reports the month's employees to the employment agency.

struct TXMLKisiType {
    enum SocialStatus { Ordinary = 9, Disabled = 10, ExConvict = 13, TerrorVictim = 14 };

    int SIRA = 0;
    QString TCKNO, AD, SOYAD;
    int SOSYALDURUM = Ordinary;
    int ISTIHDAMDURUMU = 0;  // 0 for an entry, 1 for an exit
    QString MESLEKKODU;
    TDateTime ALINMAAYRILMATAR = 0;
    QString ALINMAAYRILMADUR;
    int ISTENCIKARMADUR = -1;  // -1 for an employee who hasn't left
};

class TXMLIsgucuCizelgeType {
public:
    TXMLIsgucuCizelgeType();

    int Count() const { return int(kisiler_.size()); }
    TXMLKisiType Kisi(int index) const;
    void Add(const TXMLKisiType& person) { Insert(Count(), person); }
    void Insert(int index, const TXMLKisiType& person);

    const XmlDocument OwnerDocument;

private:
    std::vector<XmlElement> kisiler_;
};

inline TXMLIsgucuCizelgeType NewIsgucuCizelge() { return {}; }
