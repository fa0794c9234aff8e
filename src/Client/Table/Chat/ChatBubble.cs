using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Duzu;

/// <summary>
/// What a player at the table says, one thing after another. It lies on the seat and hides nothing that others wait for:
/// words cover the name, an emoji the picture, and neither the die nor the clock of whose turn it is.
/// </summary>
public sealed class ChatBubble : Component
{
    /// <summary>Of the seat's width: where the name begins, and where it ends beside the die or without it.</summary>
    private const float Start = 228, EndBesideDie = 414, End = 594;
    private const float Picture = 112, LargeEmoji = 216, SmallEmoji = 168;
    private const int Longest = 44;
    private const float Appears = .22f, EmojiTime = 2;

    [Bound] private Frame Speech = null!;
    [Bound] private Frame Tail = null!;
    [Bound] private Label Words = null!;
    [Bound] private Animator Emoji = null!;
    [Bound] private Picture Face = null!;

    private readonly Queue<ChatLine> messages = new();
    private PlayerComponent seat_ = null!;
    private Routine? showing_;

    protected override void OnCreated()
    {
        seat_ = Object.GetComponentInParent<PlayerComponent>()!;
        Hide();
    }

    protected override void OnDisabled()
    {
        messages.Clear();
        showing_ = null;
        Hide();
    }

    protected override void OnFrame() => Arrange();

    public void showMsg(ChatLine line)
    {
        if (!IsRunning) return;
        messages.Enqueue(line);
        showing_ ??= StartRoutine(ShowAll());
    }

    private IEnumerator ShowAll()
    {
        while (messages.TryDequeue(out var line))
        {
            var shown = line.IsEmoji ? Emoji.Frame : Speech;
            if (line.IsEmoji) ItemArt.Show(Face, "emoji", line.Text);
            else if (line.IsQuickText) Words.UpdateTokenAndRefresh(line.Text);
            else Words.UpdateTextAndRefresh(Shortened(line.Text));
            shown.Object.SetActive(true);
            if (line.IsEmoji) startPlayAnimation(ConfigurationController.Instance.EmojiConfiguration.GetInfo(line.Text));
            Arrange();
            shown.Scale = new(.4f);
            shown.Scale(1, Appears).Ease(Ease.OutBack);
            yield return Wait.Seconds(line.IsEmoji ? EmojiTime : TimeToRead(line.Text));
            yield return shown.Scale(0, .12f).Ease(Ease.InQuad);
            Hide();
        }
        showing_ = null;
    }

    /// <summary>Each moves and sounds by its mood.</summary>
    private void startPlayAnimation(EmojiInfo emoji)
    {
        if (Emoji.Has(emoji.SkeletonName)) Emoji.Play(emoji.SkeletonName);
        if (emoji.SoundName.Length > 0) SoundManager.Instance.PlaySound(emoji.SoundName, SOUNDPOOL.COMMON);
    }

    /// <summary>The list has the whole of it.</summary>
    private static string Shortened(string text)
    {
        var letters = StringInfo.ParseCombiningCharacters(text);
        return letters.Length <= Longest ? text : text[..letters[Longest - 1]].TrimEnd() + "…";
    }

    private static float TimeToRead(string text) => 2 + text.Length / 40f;

    private void Hide()
    {
        Tweens.Kill(Speech);
        Tweens.Kill(Emoji.Frame);
        Speech.Object.SetActive(false);
        Emoji.Object.SetActive(false);
    }

    /// <summary>The turn may come and go while somebody talks.</summary>
    private void Arrange()
    {
        var isRight = seat_.Frame.AnchorMin.X > .5f;
        float Side(float fromPicture) => (fromPicture - seat_.Frame.Width / 2) * (isRight ? -1 : 1);
        var end = seat_.IsActivated ? EndBesideDie : End;
        Speech.Width = end - Start;
        Speech.AnchoredPosition = new(Side((Start + end) / 2), 0);
        Tail.AnchoredPosition = new((end - Start) / 2 * (isRight ? 1 : -1), Tail.AnchoredPosition.Y);
        var size = seat_.IsActivated ? SmallEmoji : LargeEmoji;
        Emoji.Frame.Size = new(size);
        Emoji.Frame.AnchoredPosition = new Vector2(Side(seat_.IsActivated ? (Start + end) / 2 : Picture), 0);
    }
}
