#pragma once

class Engine;

// Gives a connection the database's collation, a LIKE that follows it, and the functions of a server that the engine
// lacks or answers otherwise (srv_…).
void RegisterServerFunctions(Engine& engine);
