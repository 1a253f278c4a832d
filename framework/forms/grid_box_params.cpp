#include "framework/forms/grid_box_params.h"

#include "framework/forms/zel_grid_box.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

TZelGridBoxParams::TZelGridBoxParams(TComponent* owner, int PProgNo)
    : AOwner(owner), ZelvarProgramNo(PProgNo == -1 ? Session().Zelvar_Program() : PProgNo) {}

QStringList TZelGridBoxParams::ResultValues() const {
    QStringList values;
    for (const std::vector<TGridRow>& row : ResultList) values.append(row.front().value);
    return values;
}

bool ShowGridBox(TZelGridBoxParams& Params) {
    std::unique_ptr<TfrmZelGridBox> box = TfrmZelGridBox::FormOlustur(Params);
    if (!box) return false;
    if (!Params.ShowModal) {
        box.release()->Show();
        return true;
    }
    box->ShowModal();
    Params = box->Params();
    if (Params.ReturnValue == 0) Params.ReturnValue = -1;
    return true;
}
