#pragma once

#include <QString>

// Projects are kept in the accounting database that the company names.

bool UsesProjects();
QString PickProject();  // empty when the company names none, or the user gave up
