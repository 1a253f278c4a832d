/*
 * Builds a workplace's number from its company row, and reads and splits its portal credentials.
 * The constructor cuts each part to its width, and both text forms rely on that. For the
 * credentials, PortalCredentialsText supplies the converted text that ParsePortalCredentials can
 * take apart.
 */
#include "module/common/workplace_number.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/common/stored_password.h"
#include "platform/runtime/string_list.h"

WorkplaceNumber::WorkplaceNumber(const TDataSet& company)
    : sector(Text(company, u"SSK_SEKTOR").left(1)),
      trade(Text(company, u"SSK_MESLEK").left(4)),
      unit(Text(company, u"SSK_SUBE").left(4)),
      file(Text(company, u"SSK_DOSYANO").left(7)),
      province(Text(company, u"SSK_IL").left(3)),
      district(Text(company, u"SSK_ILCE").left(2)),
      check(Text(company, u"SSK_NO").left(2)),
      subcontractor(company.FindField(u"TASERON") ? Text(company, u"TASERON").left(3) : QString()) {}

QString WorkplaceNumber::Registry() const { return sector + trade + unit + file + province + district; }

// rightJustified pads but doesn't cut, so the total of 26 characters holds only because the
// constructor has limited every part.
QString WorkplaceNumber::TextForBoxes(QChar subcontractorFill) const {
    return sector.rightJustified(1) + trade.rightJustified(4) + unit.rightJustified(4) + file.rightJustified(7) +
           province.rightJustified(3) + district.rightJustified(2) + check.rightJustified(2) +
           subcontractor.rightJustified(3, subcontractorFill);
}

QString PortalCredentialsText(const QString& company) {
    // When no value is read, the conversion starts from an empty text.
    QString text = ReadText(Sql(u"Select YEDEK2 from KODPRM where  isyeri=%1", company)).value_or(QString());
    ConvertStoredPassword(text, false);
    return text;
}

std::optional<PortalCredentials> ParsePortalCredentials(const QString& text) {
    TStringList words;
    // The delimiter must be set before the text is split. A quoted password may contain spaces.
    words.Delimiter = u' ';
    words.SetDelimitedText(text.trimmed());
    if (words.Count() != 4) return std::nullopt;
    return PortalCredentials{words[0], words[1], words[2], words[3]};
}
