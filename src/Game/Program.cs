using Duzu;
using Engine;

if (args.Contains(LocalBackend.Argument)) return LocalBackend.Serve().GetAwaiter().GetResult();
LocalBackend.Keep();
return GameWindow.Run("Duzu", args, _ =>
{
    var backdrop = new SceneObject("Backdrop").AddComponent<Picture>();
    backdrop.Art = "Art/backdrop-loading";
    backdrop.KeepAspect = false;
    backdrop.Frame.Stretch();
}, "Art/app-icon");
