using Duzu;
using Engine;

if (args.Contains(LocalBackend.Argument)) return LocalBackend.Serve().GetAwaiter().GetResult();
using var player = AppFolder.Claim();
if (player == null)
{
    Console.Error.WriteLine("Duzu is open already. For a second player, name another folder in DUZU_DATA.");
    return 1;
}
LocalBackend.Keep();
Startup.Prepare();
return GameWindow.Run("Duzu", args, Startup.Run, "Art/app-icon");
