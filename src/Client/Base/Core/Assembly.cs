global using Actions;
global using Common.Extensions;
global using Engine;
using System.Runtime.CompilerServices;

[assembly: InternalsVisibleTo("Client.Tests")]
