/*
 * Builds the table of columns for the payroll register by expanding a list of COLUMN entries into
 * records. The header expands the same list into the enum, so an entry's position equals its enum
 * value and the enum can index the table. A record's function computes its cell from the employee
 * and the payroll record.
 */
#include "module/payslips/register_columns.h"

#include "framework/foundation/messages.h"
#include "module/common/payroll_text.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/payslips/register_figures.h"

namespace {

constexpr bool On = true, Off = false;
constexpr TZDSType AsText = zdstNone, AsMoney = zdstTutar, AsQuantity = zdstMiktar;

QString WageKindText(char kind) {
    switch (kind) {
        case 'A': return u"A ("_s + PayrollText(160) + u')';
        case 'G': return u"G( "_s + PayrollText(161) + u')';
        case 'S': return u"S( "_s + PayrollText(162) + u')';
        default: return {};
    }
}

// The lambdas capture nothing, which lets them convert to the plain function pointer in
// RegisterColumn.
constexpr RegisterColumn Columns[] = {
#define COLUMN(kind, textId, usual, form, ...)                                                   \
    {kind, textId, usual, As##form,                                                              \
     []([[maybe_unused]] const RegisterEmployee& e, [[maybe_unused]] const puantaj_record& pj) { \
         return Variant(__VA_ARGS__);                                                            \
     }},
#include "module/payslips/register_columns.inc"
#undef COLUMN
};

}  // namespace

std::span<const RegisterColumn> RegisterColumns() { return Columns; }

TYatayBrdAlanTip AlanTipOfTextId(int textId) {
    const auto column = std::ranges::find(Columns, textId, &RegisterColumn::textId);
    return column == std::end(Columns) ? tSicNo : column->AlanTip;
}
