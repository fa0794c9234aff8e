/*
 * Lists the XML views, leaving out the styles and this page itself, with one clickable row for
 * each.
 */
namespace Gallery;

/// <summary>The kit of parts, and a way to every view there is.</summary>
internal sealed class IndexPage : Component
{
    [Bound] private SceneObject viewList_ = null!;
    [Bound] private SceneObject viewRow_ = null!;

    protected override void OnStarted()
    {
        foreach (var view in Resources.List("", ".xml").Where(v => v is not ("Styles" or "Gallery/Index")))
        {
            var row = viewRow_.Copy(viewList_);
            row.GetComponent<Button>()!.Label!.Text = view;
            // The LiveView is looked up at the click; without one among the parents, nothing
            // happens.
            row.GetComponent<Button>()!.Clicked += () => Object.GetComponentInParent<LiveView>()?.Open(view);
            row.SetActive(true);
        }
    }
}
