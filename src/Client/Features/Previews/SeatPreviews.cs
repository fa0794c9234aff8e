/*
 * Shows a frame or an emoji on a seat that carries the player's own picture and name. Both
 * previews fill the seat through SeatPreview, stop their earlier routine and start an endless one
 * that reports to onPreviewFinish. A frame reports at a fixed interval, while emojis report once
 * the whole pack has been shown.
 */
using System.Collections;

namespace Duzu;

/// <summary>A frame round the player's own picture, as the table sees it.</summary>
public sealed class FramePreview : Component, IItemPreview
{
    [Bound] private Picture Face = null!, Around = null!;
    [Bound] private Label Name = null!;

    public void Play(string assetId, int level, bool disableSound, Action onPreviewFinish)
    {
        SeatPreview.ShowPlayer(Face, Name);
        // The look depends on the level. The asset must have a frame card in the inventory, for
        // the result is used without a check.
        Around.Art = Art.Pictures.Named(InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.FRAME, assetId)!.LookAt(level))!;
        GetComponent<Animator>()!.Play("Show");
        // A routine left from an earlier call would keep reporting to its old callback.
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

/// <summary>An emoji bounces over the player's seat; those of a pack come one after the other.</summary>
public sealed class EmojiAssetPreview : Component, IItemPreview
{
    /// <summary>
    /// Seconds that each emoji stays before the next one takes its place.
    /// </summary>
    private const float Time = 2.2f;

    [Bound] private Picture Face = null!, Emoji = null!;
    [Bound] private Label Name = null!;

    public void Play(string assetId, int level, bool disableSound, Action onPreviewFinish)
    {
        SeatPreview.ShowPlayer(Face, Name);
        StopAllRoutines();
        // The id can be that of a pack or of a single emoji; when no pack has it, it becomes a
        // list of one.
        var emojis = ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackList.Values.FirstOrDefault(pack => pack.assetId == assetId)?.emojis ?? [assetId];
        StartRoutine(ShowAll(emojis, disableSound, onPreviewFinish));
    }

    private IEnumerator ShowAll(string[] emojis, bool disableSound, Action onPreviewFinish)
    {
        // The counter runs on and is wrapped by the pack's length, which therefore mustn't be
        // zero.
        for (var i = 0; ; i++)
        {
            ItemArt.Show(Emoji, "emoji", emojis[i % emojis.Length]);
            GetComponent<Animator>()!.Play("Bounce");
            // Sounds belong to the first pass alone: with three emojis, i = 0, 1 and 2 are heard
            // and i = 3 is not.
            if (!disableSound && i < emojis.Length) SoundManager.Instance.PlaySound("Sounds/spawn", SOUNDPOOL.COMMON);
            yield return Wait.Seconds(Time);
            // With three emojis this reports after i = 2, 5, 8 and so on.
            if ((i + 1) % emojis.Length == 0) onPreviewFinish();
        }
    }
}

internal static class SeatPreview
{
    public static void ShowPlayer(Picture face, Label name)
    {
        // Without a user, picture and name stay as they were.
        if (UserController.GetCurrentUser() is not { } user) return;
        face.Art = Portrait.ArtOf(user.Pid, user.SnAvatarId);
        name.Text = user.Name;
    }
}
