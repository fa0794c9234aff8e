using System.Globalization;
using Engine;
using Engine.Testing;

string? name = null, png = null;
var size = (Width: 640, Height: 1138);
for (var i = 0; i < args.Length; i++)
{
    if (args[i] == "--png") png = args[++i];
    else if (args[i] == "--size" && args[++i].Split('x') is [var w, var h]) size = (int.Parse(w, CultureInfo.InvariantCulture), int.Parse(h, CultureInfo.InvariantCulture));
    else name = args[i];
}
for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
    if (Path.Combine(folder.FullName, "src/Client/Resources") is var resources && Directory.Exists(resources)) Resources.Folders.Insert(0, resources);
using var stage = new TestStage(1280f * size.Height / size.Width);
stage.Show(name!);
stage.Advance(1);
stage.SavePicture(png ?? "view.png", size.Width);
