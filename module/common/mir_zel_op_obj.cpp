/*
 * Opens the accounting connection with the data of a parameter row and passes account records to
 * it, with the branch code converted to a number.
 */
#include "module/common/mir_zel_op_obj.h"

#include "framework/foundation/scramblers.h"
#include "module/common/parameter_row.h"
#include "platform/runtime/exceptions.h"

TMirZelOpObj::TMirZelOpObj(const TDataSet& KodPrm, bool MoreQuery)
    : ZelOpenXClient(Text(KodPrm, u"ENTEGRE_DB_NAME").trimmed(), Text(KodPrm, u"ENTEGRE_DB_USERNAME"),
                     UnscrambleText(Text(KodPrm, u"ENTEGRE_DB_PASSWORD"))),
      FMoreQuery(MoreQuery) {
    // Runs after the base class has received the database name, the user and the unscrambled
    // password.
    OpenAccountQueries();
}

void TMirZelOpObj::AddAccountRecordToList(IAccountIntegration& AccountIntegration,
                                          const Enteg_rec& MuhaGecRecord) const {
    // An empty branch code also fails the conversion. The error is raised before AddRecord, so
    // such a record isn't passed on.
    bool isNumber = false;
    const int branch = MuhaGecRecord.Sube_Kodu.toInt(&isNumber);
    if (!isNumber)
        throw EConvertError(u"Muhasebeye aktarılamadı, çünkü şube kodu sayı değil: "_s + MuhaGecRecord.Sube_Kodu);
    AddRecord(AccountIntegration, MuhaGecRecord, branch);
}
