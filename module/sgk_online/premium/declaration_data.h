#pragma once

#include <vector>

#include "module/common/months.h"

// The data of one e-declaration file. The XML, the text file, the spreadsheet and the withholding rows are all written
// from it.

// The parts of a workplace's 21-character SGK number that the declaration to the tax office shows separately.
struct RegistryParts {
    explicit RegistryParts(const QString& ISYERISICIL);  // fills each part with leading zeros
    QString YENIUNITEKODU, ESKIUNITEKODU, ISYERISIRANO, ILKODU;
};

struct TISYERIData {
    TISYERIData() = default;
    explicit TISYERIData(const TDataSet& company);

    QString ISYERISICIL, KONTROLNO, ISYERIARACINO, ISYERIUNVAN, ISYERIADRES, ISYERIVERGINO;
};

enum class DocumentNature { Original, Additional, Cancellation };

struct TBORDROData {
    int DONEMAY = 0;
    int DONEMYIL = 0;
    DocumentNature nature = DocumentNature::Original;
    bool isDifference = false;

    QString BELGEMAHIYET() const;  // "Asıl", "Ek", "İptal"
    static QString TAHAKKUKNEDENI() { return u"A"_s; }
};

// The taxes that are declared for an employee's month. If he has several rows, the amounts are divided among them.
struct WithheldTaxes {
    double ASGARIGECIMINDIRIMI = 0;
    double GELIRVERGIMATRAH = 0;
    double GELIRVERGIKESINTI = 0;
    double HESAPLANANGV = 0;
    double ASGARIUCRETISTISNAGVTUT = 0;
    double ASGARIUCRETISTISNADVTUT = 0;
    double DAMGAVERGIKESINTI = 0;
};

// A row of the e-declaration. Optional texts that are empty are left out of the XML.
struct TSIGORTALIData : WithheldTaxes {
    int SIRA = 0;  // the same in all rows of an employee
    QString ISYERI, SICILNO, ISYERISICIL, ISYERIARACINO;
    QString SIGORTALISICIL, TCKNO, AD, SOYAD, ILKSOYAD;
    QString PEK;  // for the XML the whole premium base, for other formats only its wage part
    QString PRIM_IKRAMIYE;
    int GUN = 0;
    int UZAKCALISMAGUN = 0;
    QString GIRISGUN, CIKISGUN;  // "0703" is the seventh of March
    QString EKSIKGUNNEDENI, EKSIKGUNSAYISI, ISTENCIKISNEDENI, RAPCALISTI;
    std::optional<QString> MESLEKKOD;  // written even if it is empty; not set before November 2012
    QString GELIRVERGIMUAF;            // "1" exempt, "2" not exempt
    int GELIRVERGIENGELLILIKORANI = 0;

    QString GIRISGUN_GUN() const { return GIRISGUN.left(2); }
    QString GIRISGUN_AY() const { return GIRISGUN.mid(2, 2); }
    QString CIKISGUN_GUN() const { return CIKISGUN.left(2); }
    QString CIKISGUN_AY() const { return CIKISGUN.mid(2, 2); }
    double HAKEDILENUCRET() const { return PEK.toDouble(); }
};

struct TBILDIRGELERData {
    QString BELGETURU;
    QString KANUN;
    std::vector<TSIGORTALIData> SIGORTALILAR;
};

struct TAYLIKBILDIRGELERData {
    TISYERIData ISYERIData;
    TBORDROData BORDROData;
    std::vector<TBILDIRGELERData> BILDIRGELER;  // in the order in which they got their first row

    // Returns the document of this kind and law, and adds it if there is none.
    TBILDIRGELERData& AddBildirgeData(const QString& BELGETURU, const QString& KANUN);

    template <class Visit>
    void ForEachRow(Visit visit) const {
        for (const TBILDIRGELERData& document : BILDIRGELER)
            for (const TSIGORTALIData& row : document.SIGORTALILAR) visit(document, row);
    }
};
