/*
 * Describes the look-ups that payroll windows share, and runs them. ShowLookup leaves its answer
 * in ThreadLastValue, which Pick empties beforehand and reads afterwards, and PickInto hands that
 * answer to a control. The other functions only fill a TLookup and open nothing themselves.
 */
#include "module/shell/payroll_lookups.h"

#include "framework/controls/control_text.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/payroll_text.h"
#include "platform/controls/win_control.h"

QString Pick(const TLookup& lookup) {
    ThreadLastValue.clear();
    ShowLookup(lookup);
    return ThreadLastValue;
}

bool PickInto(TWinControl& edit, const TLookup& lookup) {
    // A control that can't take the focus is still filled.
    if (edit.CanFocus()) edit.SetFocus();
    return SetControlText(&edit, Pick(lookup));
}

// The company is read when the look-up is built, so a kept copy wouldn't follow a change of
// company.
TLookup EmployeeLookup() {
    return {.table = u"SICIL"_s,
            .columns = {{u"SICILNO"_s, PayrollText(154), ftString},
                        {u"ADI"_s, PayrollText(164), ftString},
                        {u"SOYADI"_s, PayrollText(280), ftString},
                        {u"CIKISTAR"_s, PayrollText(594), ftDate}},
            .title = PayrollText(387),
            .restriction = Sql(u"ISYERI=%1", CurrentCompany())};
}

TLookup WageCodeLookup(const CompanyMonth& month) {
    return {.key = u"HESAP"_s,
            .table = u"HESAP"_s,
            .columns = {{u"HESAPKODU"_s, PayrollText(285)}, {u"HESAPACIK"_s, PayrollText(388)}},
            .title = PayrollText(286),
            .restriction = month.Condition().text};
}

// Names come from KYKM_ADI when Zelvar_Dil is 0 and from KYKM_ADI2 for any other value.
TLookup ItemLookup(int type) {
    return {.key = u"KYKM_AD"_s,
            .table = u"KYKM_AD"_s,
            .columns = {{u"SIRA_NO"_s, PayrollText(172)},
                        {Session().Zelvar_Dil() == 0 ? u"KYKM_ADI"_s : u"KYKM_ADI2"_s, PayrollText(389)}},
            .title = PayrollText(390),
            .restriction = Sql(u"TIP = %1", type)};
}
