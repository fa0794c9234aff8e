using Duzu;
using Engine;

if (args.Contains(LocalBackend.Argument)) return LocalBackend.Serve().GetAwaiter().GetResult();
LocalBackend.Keep();
Startup.Prepare();
return GameWindow.Run("Duzu", args, Startup.Run, "Art/app-icon");
