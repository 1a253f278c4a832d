#pragma once

#include "framework/foundation/basis_class.h"

// A session whose rows belong to branches, like those of the general product line.
class BranchSession : public TBasisClass {
    QString GetClassTblWhrFN() const override { return u"SUBE_KODU"_s; }
};
