/*
 * Shows one letter and lets the player take its gift or look at its sender. SetData fills the card
 * anew for each letter, since cards are reused. The sender's profile may come later: ShowSender
 * runs on binding and again when profiles are updated.
 */
namespace Duzu;

/// <summary>A letter: who writes, what they say, and the gift that came with it.</summary>
public sealed class LetterCard : Component, IInboxCardView
{
    [Bound] private SceneObject Edge = null!, Gifts = null!;
    [Bound] private Picture Sender = null!;
    [Bound] private Label Title = null!, Text = null!;
    [Bound] private Button TakeButton = null!;
    [Bound] private Row GiftItem = null!;
    private InboxLetter letter_ = new();
    private UserProfileData? sender_;

    protected override void OnCreated() => Follow(ProfileServiceController.Instance.ProfileUpdated, ShowSender);

    /// <summary>Shows the sender, once it's known who it is; until then the letter has a picture of its own.</summary>
    private void ShowSender(IReadOnlyCollection<string> pids)
    {
        // Updates about other players are passed over; SetData passes the letter's own sender and
        // so gets through.
        if (!pids.Contains(letter_.from)) return;
        // Assigned even when no profile is found, so that a reused card doesn't keep the sender of
        // its previous letter.
        sender_ = ProfileServiceController.Instance.Get(letter_.from).GetValueOrDefault(letter_.from);
        Sender.Art = sender_ == null ? $"Art/{letter_.picture}" : Portrait.ArtOf(sender_.pid, sender_.avatar);
    }

    private void OnSenderPressed()
    {
        if (sender_ == null) return;
        SoundManager.Instance.PlayClickSound();
        ActionShowPlayerProfile.Create(sender_.pid, sender_.name, sender_.avatar, PROFILE_VIEW_SOURCES.INBOX_POPUP).RunAction();
    }

    public void SetData(object data, Action onRemoveComplete)
    {
        letter_ = (InboxLetter)data;
        ShowSender([letter_.from]);
        // A server doesn't know how this player writes numbers.
        var words = new Dictionary<string, string>(letter_.args);
        // Only the copy is changed: args keeps the plain digits, which can be parsed again when
        // the letter is bound anew. A NUM that is missing or no whole number stays as it is.
        if (long.TryParse(words.GetValueOrDefault("NUM"), out var amount)) words["NUM"] = Utils.GetLocaleNumber(amount);
        Title.UpdateTokenAndRefresh(letter_.title, words);
        Text.UpdateTokenAndRefresh(letter_.text, words);
        Edge.SetActive(letter_.isNew);
        TakeButton.Object.SetActive(letter_.gift.Exists);
        // Gifts of the previous letter go, but GiftItem stays, as it's the pattern that the loop
        // below copies for each reward.
        foreach (var old in Gifts.Children.Where(child => child != GiftItem.Object).ToArray()) old.Destroy();
        foreach (var reward in TokkaraPassReward.DeserializeBulk(letter_.gift))
        {
            var (look, gift) = (RewardRendererHelper.GetRenderValues(reward), Views.Copy(GiftItem, Gifts).Object);
            gift.GetComponentInChildren<Picture>()!.Art = look.Art;
            gift.GetComponentInChildren<Label>()!.Text = look.Text;
        }
    }

    /// <summary>
    /// The id limits the taking to this letter; the popup's button passes none.
    /// </summary>
    private Task OnTake(Button button) => LettersInboxHandler.Instance.TakeGifts(button, letter_.id);
}
