using Engine;

namespace Gallery;

/// <summary>Keeps the index page alive: bars run, curves move, views open.</summary>
internal sealed class IndexPage : Component
{
    private static readonly (string Art, string Name)[] pages_ =
        [("chest-gold", "Gold chest"), ("event-lanterns", "Lantern Rush"), ("trophy", "Sunday Cup"), ("die-midnight-corner", "Midnight die"), ("gift", "A gift for you")];

    [Bound] private ProgressBar[] bars_ = [];
    [Bound] private Pager pages = null!;
    [Bound] private Cube die_ = null!;
    [Bound] private ParticleEmitter confetti_ = null!;
    [Bound] private CutOut hole_ = null!;
    [Bound] private Frame eye_ = null!;
    [Bound] private Frame card_ = null!;
    [Bound] private Button punched_ = null!;
    [Bound] private Shape ring_ = null!;
    [Bound] private Picture shining_ = null!;
    [Bound] private Picture filling_ = null!;
    [Bound] private SceneObject easings_ = null!;
    [Bound] private SceneObject easing_ = null!;
    [Bound] private SceneObject viewList_ = null!;
    [Bound] private SceneObject viewRow_ = null!;

    protected override void OnStarted()
    {
        pages.Fill = (i, cell) =>
        {
            cell.FindDeep("Picture")!.GetComponent<Picture>()!.Art = "Art/" + pages_[i].Art;
            cell.FindDeep("Name")!.GetComponent<Label>()!.Text = pages_[i].Name;
        };
        pages.Count = pages_.Length;
        hole_.Add(eye_, HoleShape.Circle, 0);
        punched_.Clicked += () => punched_.Frame.PunchScale(new(.3f), .5f, 4);
        shining_.Material = shining_.Material!.Copy();

        foreach (var (name, ease) in Ease.Named)
        {
            var cell = easing_.Copy(easings_);
            cell.GetComponentInChildren<EaseCurve>(true)!.Ease = ease;
            cell.FindDeep("Name")!.GetComponent<Label>()!.Text = name;
            cell.SetActive(true);
        }
        foreach (var view in Resources.List("", ".xml").Where(v => v is not ("Styles" or "Gallery/Index")))
        {
            var row = viewRow_.Copy(viewList_);
            row.GetComponent<Button>()!.Label!.Text = view;
            row.GetComponent<Button>()!.Clicked += () => Object.GetComponentInParent<LiveView>()?.Open(view);
            row.SetActive(true);
        }
    }

    protected override void OnFrame()
    {
        var time = (float)Clock.RealTime;
        var wave = .5f - .5f * MathF.Cos(time * 1.2f);
        (bars_[0].Value, bars_[1].Value) = (.15f + .75f * wave, .9f - .6f * wave);
        ring_.Sweep = filling_.FillAmount = wave;
        shining_.Material!.Set("Phase", time / 1.6f % 1);
        die_.Rotation = new(30 + 18 * MathF.Sin(time), time * 50, 10 * MathF.Sin(time * .7f));
        card_.Tilt = new(0, 60 * MathF.Sin(time * 1.5f));
        eye_.AnchoredPosition = new(22 * MathF.Cos(time * 1.4f), 8);
    }

    private void Celebrate() => confetti_.Burst();
}
