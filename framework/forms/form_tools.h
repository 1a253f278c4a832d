#pragma once

#include "platform/runtime/text.h"

class TBasisZelForm;

// Tools of the suite's outside libraries for an open form. If a library is not installed, its tool does nothing or
// tells the user.

// Starts the company's own scripts for the form's events. Returns the number of the script engine, or 0 for none.
int AttachScriptEngine(TBasisZelForm& form);
void DetachScriptEngine(int engine);
void OpenScriptDesigner(TBasisZelForm& form);
void OpenPalvine(TBasisZelForm& form);  // opens the code runtime for the form

// Lets an administrator design what other users may do in each control, or applies that to the current user.
void ShowZFDForm(TBasisZelForm& form, bool DesignMode, const QString& pDesignFormName = {});
void OpenRehberKosul(TBasisZelForm& form);
void OpenRehberCustomizationWizard(TBasisZelForm& form);
