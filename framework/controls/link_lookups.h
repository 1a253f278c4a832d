#pragma once

#include <QStringView>
#include <map>
#include <vector>

#include "framework/controls/link_action.h"
#include "platform/data/field_type.h"

// Where users pick the record that a link leads to. The picked fields are the link's values.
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

// Most actions have none.
const std::map<TZelLinkAction, LinkLookup>& LinkLookups();
