using System.Collections;
using System.Globalization;
using System.Numerics;

namespace Duzu;

/// <summary>
/// What a player at the table says, one thing after another. It lies on the seat and hides nothing that others wait for: words cover the name, an emoji the
/// picture, and neither the die nor the clock of whose turn it is. While the server plays for the player, both leave the button free that takes the game back.
/// </summary>
public sealed class ChatBubble : Component
{
    /// <summary>Where in the seat's width the name begins, and where it ends beside the die or without it.</summary>
    private const float Start = 228, EndBesideDie = 414, End = 594;
    private const float Picture = 112, LargeEmoji = 216, SmallEmoji = 168, SmallestEmoji = 120;
    private const int Longest = 44;
    private const float Appears = .22f, TextTime = 2, EmojiTime = 3;
    private const string EmojiMark = "emid:";

    [Bound] private Frame Speech = null!;
    [Bound] private Frame Tail = null!;
    [Bound] private Label Words = null!;
    [Bound] private Animator Emoji = null!;
    [Bound] private Picture Face = null!;

    private readonly Queue<(string Text, bool IsQuickText)> messages = new();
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

    public void showMsg(string text, bool IsQuickText)
    {
        messages.Enqueue((text, IsQuickText));
        // What this version can't show takes no time: the routine may be over at once.
        if (showing_ is not { IsDone: false }) showing_ = StartRoutine(ShowAll());
    }

    /// <param name="emojiID">The emoji's id; behind a "|" may stand another one, for versions that don't know the first.</param>
    public void showEmoji(string emojiID) => showMsg(EmojiMark + emojiID, false);

    /// <summary>Forgets what is still to be said; what shows stays.</summary>
    public void ClearAllMsg() => messages.Clear();

    private IEnumerator ShowAll()
    {
        while (messages.TryDequeue(out var message))
        {
            var (text, isQuickText) = message;
            var isEmoji = text.StartsWith(EmojiMark, StringComparison.Ordinal);
            if (isEmoji && !startPlayAnimation(text[EmojiMark.Length..].Split('|')) || text.Trim().Length == 0) continue;
            var shown = isEmoji ? Emoji.Frame : Speech;
            if (isQuickText) Words.UpdateTokenAndRefresh(text);
            else if (!isEmoji) Words.UpdateTextAndRefresh(Shortened(text));
            shown.Object.SetActive(true);
            Arrange();
            shown.Scale = new(.4f);
            shown.Scale(1, Appears).Ease(Ease.OutBack);
            yield return Wait.Seconds(isEmoji ? EmojiTime : TextTime);
            yield return shown.Scale(0, .12f).Ease(Ease.InQuad);
            Hide();
        }
    }

    /// <summary>Shows an emoji that moves and sounds by its mood.</summary>
    /// <returns>False when this version has none of them.</returns>
    private bool startPlayAnimation(string[] ids)
    {
        var emojis = ConfigurationController.Instance.EmojiConfiguration;
        // The second one stands behind a word and a colon.
        if (ids.Select(id => emojis.GetInfo(id[(id.IndexOf(':') + 1)..])).FirstOrDefault(emoji => emoji.Id.Length > 0) is not { } info) return false;
        ItemArt.Show(Face, "emoji", info.Id);
        Emoji.Object.SetActive(true);
        if (Emoji.Has(info.SkeletonName)) Emoji.Play(info.SkeletonName);
        if (info.SoundName.Length > 0) SoundManager.Instance.PlaySound(info.SoundName, SOUNDPOOL.COMMON);
        return true;
    }

    /// <summary>The beginning of a long text; the chat's list shows all of it.</summary>
    private static string Shortened(string text)
    {
        var letters = StringInfo.ParseCombiningCharacters(text);
        return letters.Length <= Longest ? text : text[..letters[Longest - 1]].TrimEnd() + "…";
    }

    private void Hide()
    {
        Tweens.Kill(Speech);
        Tweens.Kill(Emoji.Frame);
        Speech.Object.SetActive(false);
        Emoji.Object.SetActive(false);
    }

    /// <summary>Places the bubble anew: the turn may come and go while somebody talks.</summary>
    private void Arrange()
    {
        var isRight = seat_.Frame.AnchorMin.X > .5f;
        float Side(float fromPicture) => (fromPicture - seat_.Frame.Width / 2) * (isRight ? -1 : 1);
        var end = seat_.IsActivated ? EndBesideDie : End;
        Speech.Width = end - Start;
        Speech.AnchoredPosition = new(Side((Start + end) / 2), 0);
        Tail.AnchoredPosition = new((end - Start) / 2 * (isRight ? 1 : -1), 0);
        if (seat_.GetAutoBot() is { isAutoBot: true } bot)
        {
            Speech.AnchoredPosition += new Vector2(0, (seat_.Frame.Height + Speech.Height) / 2);
            Tail.AnchoredPosition = new(0, -Speech.Height / 2);
            (Emoji.Frame.Size, Emoji.Frame.Position) = (new(SmallestEmoji), bot.Sign.Position);
            return;
        }
        var size = seat_.IsActivated ? SmallEmoji : LargeEmoji;
        Emoji.Frame.Size = new(size);
        Emoji.Frame.AnchoredPosition = new Vector2(Side(seat_.IsActivated ? (Start + end) / 2 : Picture), 0);
    }
}

public sealed partial class PlayerComponent
{
    /// <summary>The bubble of the seat; null while nobody sits there.</summary>
    public ChatBubble? Bubble => Object.IsActive ? field ??= Views.Create<ChatBubble>("Board/ChatBubble", Object) : null;
}
