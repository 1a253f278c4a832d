// The texts and kinds of database errors.

#include <array>

#include "framework/data/connection_helpers.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

namespace {

struct Markers {
    QStringView sqlServer;
    QStringView oracle;
};
constexpr std::array<Markers, 28> MarkersByKind = {{
    {u"MS-23000,547", u"ORA-02292"},
    {u"MS-23000,547", u"ORA-02291"},
    {u"MS-42000,1801", u""},
    {u"MS-42S02,208", u"ORA-00942:"},
    {u"MS-42000,15025", u""},
    {u"", u"ORA-01543:"},
    {u"MS-42S01,2714", u"ORA-00955:"},
    {u"MS-42S11,1913", u"ORA-00955:"},
    {u"MS-42S11,1779", u"ORA-02260:"},
    {u"MS-42S01,2714", u"ORA-00955:"},
    {u"", u"ORA-01920:"},
    {u"MS-42000,33504", u"ORA-28115"},
    {u"MSSQLVALIDATION", u"ORA-20000"},
    {u"MS-23000,2601", u"ORA-00001"},
    {u"MS-42S01,3701", u"ORA-00942"},
    {u"MS-42S01,3701", u"ORA-04080"},
    {u"MS-42S12,3703", u"ORA-01418"},
    {u"MS-42S02,3701", u"ORA-04043"},
    {u"MS-42S21,2705", u"ORA-01430"},
    {u"MS-42000,2111", u""},
    {u"MS-23000,2627", u"ORA-00001"},
    {u"", u"ORA-04081"},
    {u"MS-42S12,3728", u""},
    {u"", u"ORA-01408"},
    {u"", u"ORA-02275"},
    {u"", u"ORA-02443"},
    {u"", u"ORA-01442"},
    {u"MS-08S01", u""},
}};

QString ErrorMark(const SqlError& error) {
    if (error.source == u"Provider") return u"(ZelvarADO)"_s;
    // The provider's name changes with the server's version, so the session says which database this is.
    const bool isOracle = ThreadSession && ThreadSession->DataBaseType() == dtOracle;
    return u"(%1%2,%3)"_s.arg(isOracle ? u"ZelvarORA-"_s : u"ZelvarMS-"_s, error.sqlState,
                              QString::number(error.nativeError));
}

}  // namespace

void RaiseADOErrors(const Exception& error, const std::vector<SqlError>& errors) {
    if (errors.empty()) throw EZelvarDataBaseException(error.Message());
    QString text;
    for (const SqlError& one : errors) text += one.description + ErrorMark(one) + u"\r\n"_s;
    throw EZelvarADOLayerException(text);
}

bool IsDBErrorKind(int kind, const QString& text) {
    const Markers& markers = MarkersByKind.at(size_t(kind));
    const auto isIn = [&](QStringView marker) { return !marker.isEmpty() && text.contains(marker); };
    return isIn(markers.sqlServer) || isIn(markers.oracle);
}
