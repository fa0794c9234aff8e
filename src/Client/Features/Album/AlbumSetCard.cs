namespace Duzu;

/// <summary>A page of the album from outside.</summary>
public sealed class AlbumSetCard : Component
{
    private const float TimePerProgressUnit = .1f;

    [Bound] private Shape Window = null!;
    [Bound] private Picture AlbumSetMainImage = null!;
    [Bound] private Label AlbumSetName = null!, ProgressionText = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private SceneObject CompletedTick = null!;
    [Bound] private Badge RedDot = null!;
    private Action? onPressed_;

    /// <param name="page">Which one.</param>
    /// <param name="before">Where its bar stood when the player last looked.</param>
    /// <param name="newCards">That the player hasn't seen.</param>
    /// <param name="onPressed">What a tap does.</param>
    public void InitialiseCard(AlbumPage page, int before, int newCards, Action onPressed)
    {
        onPressed_ = onPressed;
        var look = AlbumController.Instance.Assets.GetPage(page.id);
        AlbumSetMainImage.Image = AlbumController.Instance.Assets.GetSprite(page.id);
        AlbumSetName.UpdateTokenAndRefresh(look?.titleTextToken ?? "");
        if (look != null) Window.Color = look.Colour;
        CompletedTick.SetActive(page.hasCollected);
        Object.GetComponent<Looks>()?.Set("ready", page is { IsCompleted: true, hasCollected: false });
        RedDot.Count = newCards;
        ShowProgress(Bar, ProgressionText, before, page.OwnedCards, page.CardIds.Length, TimePerProgressUnit);
    }

    /// <summary>The bar runs from where the player has left it.</summary>
    internal static void ShowProgress(ProgressBar bar, Label text, int before, int now, int total, float timePerUnit)
    {
        bar.Max = Math.Max(1, total);
        Tweens.Kill(bar);
        Tween.Number((float)before, now, Math.Max(.01f, (now - before) * timePerUnit), value =>
        {
            bar.Value = value;
            text.Text = $"{MathF.Round(value)}/{total}";
        }).Target(bar);
    }

    private void OnPressed() => onPressed_?.Invoke();
}
