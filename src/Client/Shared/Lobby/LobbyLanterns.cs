namespace Duzu;

/// <summary>Lanterns on a cord that goes on beside wide windows; each sways in its own time.</summary>
public sealed class LobbyLanterns : Component
{
    /// <summary>For each lantern its distance from the middle, its height and its size; there is one at either side.</summary>
    private static readonly (float X, float Y, float Scale)[] lanterns_ =
        [(334, -92, .84f), (490, -68, 1), (790, -68, 1), (946, -92, .84f), (1614, -92, .84f), (1770, -68, 1), (2070, -68, 1), (2226, -92, .84f)];

    [Bound] private ThemeInteractibleElement Lantern = null!;

    protected override void OnCreated()
    {
        for (var i = 0; i < lanterns_.Length * 2; i++)
        {
            var (x, y, scale) = lanterns_[i / 2];
            var lantern = Views.Copy(Lantern, Object);
            lantern.Frame.AnchoredPosition = new(i % 2 == 0 ? x : -x, y);
            lantern.Frame.Scale = new(scale);
            lantern.GetComponent<Animator>()!.Play("Sway", i * .37f % 1);
        }
    }
}
