#pragma once

#include <QStringView>
#include <map>
#include <vector>

#include "framework/controls/link_action.h"
#include "platform/data/field_type.h"

// The look-up in which the user picks the record that a link opens. The picked fields become the link's values.
struct LinkLookup {
    struct Text {
        int module;
        int number;
    };
    struct Field {
        QStringView name;
        Text caption;
        TFieldType type = ftString;
    };

    QStringView table;
    Text caption;
    QStringView condition;
    bool ownBranchOnly;
    std::vector<Field> fields;
};

// The look-ups by link action. Most actions have none.
const std::map<TZelLinkAction, LinkLookup>& LinkLookups();
