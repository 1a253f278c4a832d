#pragma once

#include "framework/foundation/basis_class.h"

// A session whose rows are parted by branch, as those of the general product line are.
class BranchSession : public TBasisClass {
    QString GetClassTblWhrFN() const override { return u"SUBE_KODU"_s; }
};
