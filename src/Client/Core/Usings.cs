global using Actions;
global using Engine;
