#pragma once

#include "framework/script/zel_root_object.h"

// Scripts get a form's query as an automation query that only borrows it.
class ZelPTXQuery : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};
