using Duzu;
using Engine;

if (args.Contains(LocalBackend.Argument)) return LocalBackend.Serve().GetAwaiter().GetResult();
if (Links.In(args) is { Length: > 0 } link && Links.HandOver(link)) return 0;
using var player = AppFolder.Claim();
if (player == null)
{
    Links.HandOver(Links.Show);
    Console.Error.WriteLine("Duzu is open already. For a second player, name another folder in DUZU_DATA.");
    return 1;
}
LocalBackend.Keep();
try { Startup.Prepare(); }
catch (FileHeldException held)
{
    Startup.Tell(held);
    return 1;
}
// Links belong to this machine's own player, not to one that a test or a developer made up.
if (!AppFolder.IsNamed && AppFolder.ReadOnly == null) _ = Task.Run(() => Log.Guard(() => Links.Register("tokkara", "Duzu")));
return GameWindow.Run("Duzu", args, Startup.Run, "Art/app-icon");
