#pragma once

#include "platform/runtime/text.h"

class TBasisZelForm;

// What the suite's outside libraries do with an open form. A site that is without one of them is without its tool:
// nothing happens then.

// The company's own scripts for the form's events. The engine's number, 0 for none.
int AttachScriptEngine(TBasisZelForm& form);
void DetachScriptEngine(int engine);
void OpenScriptDesigner(TBasisZelForm& form);
void OpenPalvine(TBasisZelForm& form);  // the code runtime

// What an administrator allows in each control: designed, or applied for the others.
void ShowZFDForm(TBasisZelForm& form, bool DesignMode, const QString& pDesignFormName = {});
void OpenRehberKosul(TBasisZelForm& form);
void OpenRehberCustomizationWizard(TBasisZelForm& form);
