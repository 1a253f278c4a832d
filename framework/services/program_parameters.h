#pragma once

#include "framework/data/xquery.h"

enum PrgIds {
    piSMS = 0,  // parameters of the text message service, for each branch
    piDev = 1,  // common to all branches
};

// The parameters of one framework program, by key.
class ZelPrgParams {
public:
    explicit ZelPrgParams(PrgIds program);

    QString GetParam(const QString& key);  // empty when there is none
    void SaveParam(const QString& key, const QString& value);

private:
    bool Find(const QString& key);
    QString Branch() const;

    PrgIds program_;
    TXQuery query_{nullptr};
};
