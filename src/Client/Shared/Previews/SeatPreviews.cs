/*
 * Plays the previews that sit at a player's seat: a frame round the picture, or an emoji over it.
 * ItemPreviewComponent starts either through Play, which fills in the current user's picture and
 * name and then starts an endless routine that reports the end of each round. Play may be called
 * again on a view that is already running, so the old routine is stopped before a new one starts.
 */
using System.Collections;

namespace Duzu;

/// <summary>A frame round the player's own picture, as the table sees it.</summary>
public sealed class FramePreview : Component, IItemPreview
{
    [Bound] private Picture Face = null!, Around = null!;
    [Bound] private Label Name = null!;

    public void Play(ItemPreviewRequest request, bool disableSound, Action onPreviewFinish)
    {
        SeatPreview.ShowPlayer(Face, Name);
        // Needs an existing card for the frame. The level picks the picture's name, and a name
        // without a picture falls back to the plain "frame".
        Around.Art = Art.Pictures.Named(InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.FRAME, request.AssetId)!.LookAt(request.Level))
            ?? Art.Pictures.Find("frame")!;
        GetComponent<Animator>()!.Play("Show");
        // Without this a replay would leave two loops running, and each would report its own
        // rounds.
        StopAllRoutines();
        StartRoutine(CountRounds(onPreviewFinish));
    }

    private static IEnumerator CountRounds(Action onPreviewFinish)
    {
        while (true)
        {
            yield return Wait.Seconds(ItemPreviewComponent.imagePreviewDuration);
            onPreviewFinish();
        }
    }
}

/// <summary>Shows an emoji over the player's seat. Arrows lead through the emojis of a pack.</summary>
public sealed class EmojiAssetPreview : Component, IItemPreview
{
    private const float emojiPreviewDuration = 4, LeaveTime = .2f;

    [Bound] private Picture Face = null!, emoji_ = null!;
    [Bound] private Animator mood_ = null!;
    [Bound] private Label Name = null!;
    [Bound] private SceneObject ArrowLayer = null!, LeftArrow = null!, RightArrow = null!;
    private string type_ = "", assetId_ = "";
    private string[] assetIds_ = [];
    private int currentIdx_;
    private bool disableSound;
    private Action onPreviewFinish_ = static () => { };

    /// <summary>
    /// Playing the same pack again, as a tap on the preview does, keeps the emoji reached by the
    /// arrows.
    /// </summary>
    public void Play(ItemPreviewRequest request, bool disableSound, Action onPreviewFinish)
    {
        SeatPreview.ShowPlayer(Face, Name);
        (this.disableSound, onPreviewFinish_) = (disableSound, onPreviewFinish);
        // Another pack begins with its first.
        if (request.AssetId != assetId_) currentIdx_ = 0;
        Init(request.ItemType, request.AssetId);
    }

    private void Init(string type, string assetId)
    {
        (type_, assetId_) = (type, assetId);
        // A single emoji becomes a list of one, and an unknown pack an empty list.
        assetIds_ = InventoryController.GetTypeFromString(type) == InventoryCardType.EMOJIPACK
            ? InventoryController.getEmojiPackInfo(assetId)?.emojis ?? []
            : [assetId];
        if (currentIdx_ >= assetIds_.Length) currentIdx_ = 0;
        ArrowLayer.SetActive(assetIds_.Length > 1);
        // In a pack of three, index 0 shows only the right arrow, 1 both and 2 only the left.
        LeftArrow.SetActive(currentIdx_ > 0);
        RightArrow.SetActive(currentIdx_ < assetIds_.Length - 1);
        StopAllRoutines();
        StartRoutine(ShowEmoji());
    }

    private IEnumerator ShowEmoji()
    {
        // An empty pack skips this but still runs the rounds below, so a waiting caller is told of
        // the end.
        if (assetIds_.Length > 0)
        {
            var info = ConfigurationController.Instance.EmojiConfiguration.GetInfo(assetIds_[currentIdx_]);
            ItemArt.Show(emoji_, "emoji", assetIds_[currentIdx_]);
            if (mood_.Has(info.SkeletonName)) mood_.Play(info.SkeletonName);
            // Stands before the loop, so the sound is heard once per start and not in each round.
            if (!disableSound && info.SoundName.Length > 0) SoundManager.Instance.PlaySound(info.SoundName, SOUNDPOOL.COMMON);
        }
        while (true)
        {
            GetComponent<Animator>()!.Play("Bounce");
            yield return Wait.Seconds(emojiPreviewDuration);
            onPreviewFinish_();
            // While the player is away the emoji stays, so that the seat isn't left empty.
            yield return Wait.Until(() => Stage.Untouched < ItemPreviewComponent.Patience);
            GetComponent<Animator>()!.Play("Leave");
            yield return Wait.Seconds(LeaveTime);
        }
    }

    private void LeftArrowClicked() => Go(-1);
    private void RightArrowClicked() => Go(1);

    private void Go(int by)
    {
        SoundManager.Instance.PlayClickSound();
        // Comes before the index changes, so it receives the position being left.
        Object.GetComponentInParent<AssetPreviewPopup>()?.CountArrow(by, currentIdx_);
        currentIdx_ = Math.Clamp(currentIdx_ + by, 0, assetIds_.Length - 1);
        // An arrow is the player's own request, so sound stays on until the next Play sets it
        // anew.
        disableSound = false;
        Init(type_, assetId_);
    }
}

internal static class SeatPreview
{
    public static void ShowPlayer(Picture face, Label name)
    {
        // Without a current user the picture and name stay as they were.
        if (UserController.GetCurrentUser() is not { } user) return;
        face.Art = Portrait.ArtOf(user.Pid, user.SnAvatarId);
        name.Text = user.Name;
    }
}
