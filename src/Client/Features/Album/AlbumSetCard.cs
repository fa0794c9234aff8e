namespace Duzu;

/// <summary>The card that stands for a page in the album: picture, name and progress.</summary>
public sealed class AlbumSetCard : Component
{
    private const float timePerProgressUnit = .1f;

    [Bound] private Shape Window = null!;
    [Bound] private Picture albumSetMainImage = null!;
    [Bound] private Label albumSetName = null!, progressionText = null!;
    [Bound] private ProgressBar _slider = null!;
    [Bound] private SceneObject completedTick = null!;
    [Bound] private ReddotNotif redDot = null!;
    private Action? onAlbumSetClick_;

    /// <param name="albumSetId">The id of the page.</param>
    /// <param name="progress">How full the page is.</param>
    /// <param name="prevProgress">Where the page's bar stood when the player last looked.</param>
    /// <param name="runs">Whether the bar runs now; otherwise it stays where it stood.</param>
    /// <param name="newCards">The number of the page's stickers that the player hasn't seen.</param>
    /// <param name="onAlbumSetClick">What a tap does.</param>
    public void InitialiseCard(string albumSetId, TrackProgressData progress, int prevProgress, bool runs = true, int newCards = 0,
        Action? onAlbumSetClick = null)
    {
        onAlbumSetClick_ = onAlbumSetClick;
        var look = AlbumController.Instance.albumAssetData.pageData.GetValueOrDefault(albumSetId);
        albumSetMainImage.Image = look?.GetSummarySprite();
        albumSetName.UpdateTokenAndRefresh(look?.PageConfig.titleTextToken ?? "");
        if (look != null) Window.Color = look.PageConfig.Colour;
        completedTick.SetActive(progress.isRewardClaimed);
        Object.GetComponent<Looks>()?.Set("ready", progress.hasUnclaimedReward);
        redDot.UpdateNum(newCards);
        ShowProgress(_slider, progressionText, progress, prevProgress, timePerProgressUnit, runs);
    }

    /// <summary>Runs a bar from where the player last saw it to the present progress.</summary>
    internal static void ShowProgress(ProgressBar bar, Label text, TrackProgressData progress, int prevProgress, float timePerUnit, bool runs)
    {
        prevProgress = Math.Min(prevProgress, progress.currentPoints);
        var now = runs ? progress.currentPoints : prevProgress;
        bar.Max = Math.Max(1, progress.totalPoints);
        Tweens.Kill(bar);
        Tween.Number((float)prevProgress, now, Math.Max(.01f, (now - prevProgress) * timePerUnit), value =>
        {
            bar.Value = value;
            text.Text = $"{MathF.Round(value)}/{progress.totalPoints}";
        }).Target(bar);
    }

    private void OnPressed() => onAlbumSetClick_?.Invoke();
}
