/*
 * Gives the platform's plain and database check boxes their own class names; each adds just a
 * constructor that passes on the owner.
 */
#pragma once

#include "platform/controls/check_box.h"
#include "platform/data_controls/db_check_box.h"

class TZelCheckBox : public TCheckBox {
    Q_OBJECT

public:
    explicit TZelCheckBox(TComponent* owner = nullptr) : TCheckBox(owner) {}
};

class TZelDbCheckBox : public TDBCheckBox {
    Q_OBJECT

public:
    explicit TZelDbCheckBox(TComponent* owner = nullptr) : TDBCheckBox(owner) {}
};
