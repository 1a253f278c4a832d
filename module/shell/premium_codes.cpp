/*
 * Finds the Turkish descriptions of premium laws and document kinds in two fixed lists. PremiumLaw
 * searches the pairs in Laws, and PremiumLawLookup turns the same pairs into rows for a look-up,
 * so a new law needs only one entry. A document kind is one string holding code and name, which
 * PremiumDocumentKind takes apart again. Both searches return an empty text for an unknown code.
 */
#include "module/shell/premium_codes.h"

#include "framework/data/sql.h"

namespace {

// Codes here need exactly five characters, because PremiumLaw pads its input to five before
// comparing. The look-up's SQL lists the laws in this order.
constexpr std::pair<QStringView, QStringView> Laws[] = {
    {u"00000", u"Teşviksiz"},
    {u"05510", u"5510: beş puanlık prim indirimi"},
    {u"05746", u"5746: Ar-Ge"},
    {u"05921", u"5921 geçici madde 9"},
    {u"06111", u"6111 geçici madde 10"},
    {u"14447", u"5763 madde 20, birinci yıl"},
    {u"84447", u"5763 madde 20, ikinci yıl"},
    {u"64447", u"5763 madde 20, üçüncü yıl"},
    {u"44447", u"5763 madde 20, dördüncü yıl"},
    {u"24447", u"5763 madde 20, beşinci yıl"},
    {u"14857", u"4857 madde 30: engelli"},
};

}  // namespace

// The code must be written as in the list: "01" gives "Hizmet Akdi İle Tüm Sigorta Kollarına Tabi
// Çalışanlar", but "1" gives an empty text, since nothing is padded here.
QString PremiumDocumentKind(const QString& code) {
    // The separator belongs to the compared beginning, so a partial code such as "0" can't match
    // "01 - ...", and the same length is then cut off.
    for (const QString& kind : PremiumDocumentKinds())
        if (const QString beginning = code + u" - "_s; !code.isEmpty() && kind.startsWith(beginning))
            return kind.mid(beginning.size());
    return {};
}

QString PremiumLaw(const QString& code) {
    // "5510" becomes "05510", and a code of five characters stays as it is. A longer one isn't
    // shortened and so matches nothing.
    const QString padded = code.rightJustified(5, u'0');
    // An empty code would have been padded to "00000" and reported as "Teşviksiz", so it is
    // excluded.
    for (const auto& [law, name] : Laws)
        if (!code.isEmpty() && law == padded) return name.toString();
    return {};
}

// The laws aren't in a database table, so the query itself produces them: one SELECT for each law,
// joined by UNION ALL.
TLookup PremiumLawLookup() {
    QStringList rows;
    for (const auto& [law, name] : Laws)
        rows.append(Sql(u"SELECT %1 KANUN, %2 ACIKLAMA", law.toString(), name.toString()));
    // The parentheses and the name KANUNLAR let the joined SELECTs stand where a table name is
    // expected. The column names must match the aliases KANUN and ACIKLAMA given in each row.
    return {.table = u"("_s + rows.join(u" UNION ALL ") + u") KANUNLAR"_s,
            .columns = {{u"KANUN"_s, u"Kanun No"_s, ftString}, {u"ACIKLAMA"_s, u"Açıklama"_s, ftString}},
            .title = u"Kanun Rehberi"_s};
}

// PremiumDocumentKind relies on the form "code - name" with one space on each side of the hyphen.
// The codes have gaps: 07 is followed by 09, so "08" finds nothing.
QStringList PremiumDocumentKinds() {
    return {u"01 - Hizmet Akdi İle Tüm Sigorta Kollarına Tabi Çalışanlar"_s,
            u"02 - Sosyal Güvenlik Destek Primine Tabi Çalışanlar"_s,
            u"03 - 3 Nolu Belge"_s,
            u"04 - Yer Altında Sürekli Çalışanlar"_s,
            u"05 - Yer Altında Gruplu Çalışanlar"_s,
            u"06 - Yer Üstü Gruplu Çalışanlar"_s,
            u"07 - Aday Çırak, Çırak ve Mesleki Eğitim Gören Öğrenciler"_s,
            u"09 - 9 Nolu Belge"_s,
            u"10 - 10 Nolu Belge"_s,
            u"11 - 11 Nolu Belge"_s,
            u"12 - Geçici 20. Maddeye Tabi Olanlar"_s,
            u"13 - Tüm Sigorta Kollarına Tabi Olup İşsizlik Primi Kesilmeyenler"_s,
            u"14 - Libya'da Çalışanlar"_s,
            u"15 - 15 Nolu Belge"_s,
            u"16 - 16 Nolu Belge"_s,
            u"17 - 17 Nolu Belge"_s,
            u"18 - 18 Nolu Belge"_s,
            u"19 - Ceza İnfaz Kurumlarında Çalıştırılan Hükümlü ve Tutuklular"_s,
            u"20 - İstisna Akdiyle Almanya'ya Götürülen Türk İşçiler"_s,
            u"21 - Sözleşmesiz Ülkelere Götürülerek Çalıştırılan Türk İşçiler"_s,
            u"22 - Staja Tabi Tutulan Öğrenciler"_s,
            u"23 - Harp ve Vazife Malulleri: Kısa Vadeli Sigorta Kolları"_s,
            u"24 - Harp ve Vazife Malulleri: Kısa ve Uzun Vadeli Sigorta Kolları"_s,
            u"25 - Türkiye İş Kurumu Eğitimlerine Katılan Kursiyerler"_s,
            u"26 - 26 Nolu Belge"_s,
            u"27 - 27 Nolu Belge"_s,
            u"28 - 4046 Sayılı Kanuna Göre İş Kaybı Tazminatı Alanlar"_s,
            u"29 - Tüm Sigorta Kolları, 60 Gün Fiili Hizmet Süresi Zammı"_s,
            u"30 - İşsizlik Sigortası Hariç, 60 Gün Fiili Hizmet Süresi Zammı"_s,
            u"31 - Harp ve Vazife Malulleri, 60 Gün Fiili Hizmet Süresi Zammı"_s,
            u"32 - Tüm Sigorta Kolları, 90 Gün Fiili Hizmet Süresi Zammı"_s,
            u"33 - İşsizlik Sigortası Hariç, 90 Gün Fiili Hizmet Süresi Zammı"_s,
            u"34 - Harp ve Vazife Malulleri, 90 Gün Fiili Hizmet Süresi Zammı"_s,
            u"35 - Tüm Sigorta Kolları, 180 Gün Fiili Hizmet Süresi Zammı"_s,
            u"36 - İşsizlik Sigortası Hariç, 180 Gün Fiili Hizmet Süresi Zammı"_s,
            u"37 - Harp ve Vazife Malulleri, 180 Gün Fiili Hizmet Süresi Zammı"_s,
            u"38 - 38 Nolu Belge"_s,
            u"39 - İngiltere ve İsviçre: Uzun Vadeli Sigorta İstemeyenler"_s,
            u"40 - 40 Nolu Belge"_s,
            u"41 - Kamu İdarelerinde İş Akdi Askıda Olanlar"_s,
            u"42 - Bakmakla Yükümlü Olunmayan Çırak ve Mesleki Eğitim Öğrencileri"_s,
            u"43 - Bakmakla Yükümlü Olunmayan Stajyer ve Kısmi Zamanlı Öğrenciler"_s};
}
