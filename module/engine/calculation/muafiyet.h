#pragma once

#include "module/engine/calculation/brut2net_inputs.h"

class TDataSet;

// What the exemption of a day or a piece is multiplied by. Pieces that a difference pays come on top of its month's;
// days that it pays by the raise are those of the month.
double CountExemptUnits(const Brut2NetTraR& line);

// The part of one payroll line that is exempt from the premium or from income tax: allowances for children, family
// and schooling, and payments measured in minimum wages.
class TMuafiyet {
public:
    TMuafiyet(const Brut2NetMasR& mas, const Brut2NetTraR& line) : PuantajMaster(mas), PuantajTra(line) {}
    virtual ~TMuafiyet() = default;

    // CocukMuafTutar receives what of it is an exemption for children.
    virtual double DoGetMuafiyetTutar(double& CocukMuafTutar) const = 0;
    // How many of the children have an exempt allowance.
    virtual int DoGetMuafCocukSayisi(int children, int entitled) const;

protected:
    const Brut2NetMasR& PuantajMaster;
    const Brut2NetTraR& PuantajTra;
};

class TSSKMuafiyet : public TMuafiyet {
public:
    TSSKMuafiyet(const Brut2NetMasR& mas, const Brut2NetTraR& line, const TDataSet& glob)
        : TMuafiyet(mas, line), XQGlob(glob) {}
    double DoGetMuafiyetTutar(double& CocukMuafTutar) const override;

private:
    bool IsExemptPerUnit() const;
    double ExemptionMultiplier() const;
    double ExemptionByMinimumWage() const;

    const TDataSet& XQGlob;
};

class TGelirVergisiMuafiyet : public TMuafiyet {
public:
    using TMuafiyet::TMuafiyet;
    double DoGetMuafiyetTutar(double& CocukMuafTutar) const override;
};
