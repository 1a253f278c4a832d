/*
 * Fills an employee card from the tables of the personnel department, which are tied together by
 * OZLUKID. Columns with equal names are copied as a group, and the others through lists of name
 * pairs. The values go into the data set of the card and aren't posted here, so the caller decides
 * whether they are stored. The other functions tell whether this way of hiring is switched on, and
 * which cards already use a file.
 */
#include "module/records/personnel_files.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/parameter_row.h"

namespace {

// Nulls are skipped, so they don't wipe out what the card already holds. The kept columns identify
// the card itself and must not be taken from the file, whatever the case of their names.
void CopySameNamedColumns(const TXQuery& from, TDataSet& card) {
    static const QStringList keptColumns = {u"ISYERI"_s, u"SICILNO"_s, u"ISLETME_KODU"_s};
    for (const TField* field : from.Fields()) {
        TField* const target = card.FindField(field->FieldName);
        if (target && !field->IsNull() && !from.IsNull(field) &&
            !keptColumns.contains(field->FieldName, Qt::CaseInsensitive))
            target->SetValue(field->Value());
    }
}

// Each pair names the column of the card first. Unlike the copying by equal names, this doesn't
// skip nulls, so an empty source empties the target.
void CopyRenamedColumns(const TXQuery& from, TDataSet& card,
                        std::initializer_list<std::pair<QStringView, QStringView>> names) {
    for (const auto& [target, source] : names) card.FieldByName(target)->SetValue(from.FieldByName(source)->Value());
}

}  // namespace

bool HiresFromPersonnelFiles() {
    if (!IsSqlServer()) return false;
    const std::optional<QString> value = ReadText(u"SELECT VALUE FROM SETTINGS WHERE NAME='CreateEmployeeOnPayroll'"_s);
    // A missing setting means no, while a stored value other than "false" means yes.
    return value && !SameName(*value, u"false");
}

// Looks through the cards of all companies, including employees who have left; the caller tells
// them apart by hasLeft.
std::vector<PersonnelFileUser> UsersOfPersonnelFile(int file) {
    std::vector<PersonnelFileUser> users;
    for (const TXQuery& card :
         Rows(Sql(u"SELECT ISYERI,SICILNO,CIKISTAR FROM TBLSICIL WHERE OZLUKID=%1 ORDER BY ISYERI,SICILNO", file)))
        users.push_back(
            {Text(card, u"ISYERI"), Text(card, u"SICILNO"), card.FieldByName(u"CIKISTAR")->AsDateTime() > 0});
    return users;
}

void FillFromPersonnelFile(TDataSet& Sicil, int file) {
    // Shared by all the reads below, each of which replaces its row, so a table must be copied
    // before the next one is read.
    TXQuery part(nullptr);
    const auto read = [&](const QString& table) {
        return part.RecSQL(Sql(u"SELECT * FROM %1 WHERE OZLUKID=%2", Raw(table), file));
    };
    // Without the main record the other tables aren't consulted.
    if (!read(u"OZLUK"_s)) return;
    CopySameNamedColumns(part, Sicil);
    // Runs after the copying by equal names, so the renamed source wins: UNVAN ends up with HITAP.
    CopyRenamedColumns(part, Sicil,
                       {{u"TAHSILI", u"BITIRDIGITAHSILI"}, {u"GOREVI", u"GOREV_TANIMI"}, {u"UNVAN", u"HITAP"}});
    if (read(u"TBLKIMLIK"_s)) {
        CopySameNamedColumns(part, Sicil);
        CopyRenamedColumns(part, Sicil,
                           {{u"NUFUS_DAIRESI", u"VERILDIGI_YER"},
                            {u"SERI_NO", u"CUZDAN_SERI_NO"},
                            {u"KAYIT_NO", u"CUZDAN_KAYIT_NO"},
                            {u"YABANCIKIMLIKNO", u"YABANCIKIMLIKNO"}});
    }
    if (read(u"TBLILETISIM"_s))
        CopyRenamedColumns(part, Sicil,
                           {{u"ADRES", u"EVADRESI"},
                            {u"TEL", u"EVTEL"},
                            {u"EMAIL", u"ISMAIL"},
                            {u"KISISELMAIL", u"KISISELMAIL"},
                            {u"EVIL", u"EVIL"},
                            {u"EVILCE", u"EVILCE"}});
    if (read(u"TBLBANKAHES"_s)) CopySameNamedColumns(part, Sicil);
}
