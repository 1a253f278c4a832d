#pragma once

#include "framework/script/zel_root_object.h"

// Gives scripts access to a form's query through an automation object that doesn't own the query.
class ZelPTXQuery : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};
