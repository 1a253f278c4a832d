#pragma once

#include "module/engine/calculation/brut2net_inputs.h"

class TDataSet;

// Returns by how many days or pieces an exemption per day or piece is multiplied. A difference payroll adds its pieces
// to those that the month has paid, but its days are the same days, paid again for the raise.
double CountExemptUnits(const Brut2NetTraR& line);

// Calculates which part of a payroll line is exempt from premiums or from income tax, as allowances for children and
// family are.
class TMuafiyet {
public:
    TMuafiyet(const Brut2NetMasR& mas, const Brut2NetTraR& line) : PuantajMaster(mas), PuantajTra(line) {}
    virtual ~TMuafiyet() = default;

    // Returns the exempt amount. `CocukMuafTutar` receives the part of it that is exempt for children.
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
