/*
 * Loads the view files one after another on a test stage and gathers what is wrong with them, so
 * that one run reports the faults of all views together.
 */
namespace Duzu.Tests;

public sealed class EveryViewTests
{
    /// <summary>Every view file can be read, fits its classes, finds its pictures, and scrolls where it should.</summary>
    [Fact]
    public void Every_view_there_is_loads()
    {
        using var stage = new TestStage();
        // The picture classes live in another assembly, and their components must be registered
        // before views that use them are read.
        ComponentTypes.Register(typeof(Duzu.Art.Pictures).Assembly);
        var views = Resources.List("", ".xml").Where(v => v != "Styles").ToArray();
        // Without this, an empty list would pass as a success.
        Assert.NotEmpty(views);
        var faults = new List<string>();
        foreach (var view in views)
        {
            try
            {
                var loaded = Engine.Views.Load(view);
                // The argument true takes in inactive objects too, whose missing pictures would
                // otherwise show only once they are switched on.
                foreach (var art in loaded.GetComponentsInChildren<Picture>(true).Select(picture => picture.Art)
                    .Concat(loaded.GetComponentsInChildren<ParticleEmitter>(true).SelectMany(emitter => emitter.Arts)))
                    if (art.Length > 0 && !Engine.Art.Exists(art)) faults.Add($"{view}: there is no picture '{art}'");
                foreach (var list in loaded.GetComponentsInChildren<Engine.ScrollView>(true))
                    if (list.Content == null) faults.Add($"{view}: '{list.Object}' has no content to scroll");
            }
            catch (Exception exception) when (exception is ViewException or InvalidOperationException) { faults.Add(exception.Message); }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }
}
