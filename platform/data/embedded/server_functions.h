#pragma once

class Engine;

// Adds to a connection the database's collation, a LIKE that follows it, and SQL Server's functions (srv_…) that the
// engine lacks or calculates differently.
void RegisterServerFunctions(Engine& engine);
