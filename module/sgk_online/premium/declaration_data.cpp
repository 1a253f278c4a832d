#include "module/sgk_online/premium/declaration_data.h"

#include "module/common/parameter_row.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/premium/law_codes.h"

RegistryParts::RegistryParts(const QString& ISYERISICIL) {
    const auto part = [&](int from, int length) {
        return ISYERISICIL.mid(from, length).trimmed().rightJustified(length, u'0');
    };
    YENIUNITEKODU = part(5, 2);
    ESKIUNITEKODU = part(7, 2);
    ISYERISIRANO = part(9, 7);
    ILKODU = part(16, 3);
}

TISYERIData::TISYERIData(const TDataSet& company) {
    constexpr int longestText = 50;
    const WorkplaceNumber number(company);
    ISYERISICIL = PaddedRegistrationNumber(number);
    KONTROLNO = number.check.rightJustified(2);
    ISYERIARACINO = SubcontractorNumber(number);
    ISYERIUNVAN = Text(company, u"UNVAN").left(longestText);
    ISYERIADRES = WorkplaceAddress(company).left(longestText);
    ISYERIVERGINO = Text(company, u"V_HESAPNO");
}

QString TBORDROData::BELGEMAHIYET() const {
    return nature == DocumentNature::Original ? u"Asıl"_s : nature == DocumentNature::Additional ? u"Ek"_s : u"İptal"_s;
}

TBILDIRGELERData& TAYLIKBILDIRGELERData::AddBildirgeData(const QString& BELGETURU, const QString& KANUN) {
    const QString kind = BELGETURU.left(2);
    const QString law = PaddedLaw(KANUN);
    for (TBILDIRGELERData& document : BILDIRGELER)
        if (SameName(document.BELGETURU, kind) && SameName(document.KANUN, law)) return document;
    return BILDIRGELER.emplace_back(TBILDIRGELERData{kind, law});
}
