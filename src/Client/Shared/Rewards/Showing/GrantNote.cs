namespace Duzu;

/// <summary>The note beside a reward that was won: its amount, what it's like, how long it stays, or how many pieces are still missing.</summary>
public sealed class GrantNote : Component
{
    [Bound] private Label AmountText = null!, Description = null!, timerText = null!;
    [Bound] private SceneObject perkHeaderObj = null!;
    [Bound] private FragmentLayer FragmentLayer = null!;

    /// <param name="reward">What it is.</param>
    /// <param name="amount">The amount, where no card says it; else empty.</param>
    /// <returns>Whether the last piece of a thing has come with it.</returns>
    public bool Show(TokkaraPassReward reward, string amount = "")
    {
        var card = reward is { type: TokkaraPassReward.RewardType.fragments, assetId: { } thing } ? InventoryController.Instance.FindCard(thing) : null;
        var (text, time) = card != null ? ("", "") : (Describe(reward), TimeOf(reward));
        Object.SetActive(card != null || amount.Length + text.Length + time.Length > 0);
        if (!Object.ActiveSelf) return false;
        Object.MoveToFront();
        foreach (var (label, said) in new[] { (AmountText, amount), (Description, text), (timerText, time) }) label.UpdateTextAndRefresh(said);
        AmountText.Object.SetActive(amount.Length > 0);
        Description.Object.SetActive(text.Length > 0);
        perkHeaderObj.SetActive(time.Length > 0);
        FragmentLayer.Object.SetActive(card != null);
        return card != null && FragmentLayer.SetFragmentLayer(card, reward.quantity);
    }

    /// <summary>Describes a reward. Things have words of their own; of privileges the card says only how much.</summary>
    private static string Describe(TokkaraPassReward reward)
    {
        var (look, language) = (RewardRendererHelper.GetRenderValues(reward), LanguageManager.Instance);
        if (reward.IsAssetReward || reward.type == TokkaraPassReward.RewardType.trail)
            return RewardPreviewHandler.CardOf(reward)?.Description is { Length: > 0 } description ? language.GetText(description) : "";
        if (look.Token.Length == 0 || look.Text.Length == 0) return "";
        // Others have their name on the card.
        return language.GetText(look.Token) is var name && look.Text.Contains(name) ? "" : name;
    }

    /// <summary>Says how long a privilege holds, unless its card does. Some end with the season.</summary>
    private static string TimeOf(TokkaraPassReward reward) =>
        reward is { duration: 0, type: TokkaraPassReward.RewardType.FREE_POWERUP or TokkaraPassReward.RewardType.FIFTH_CHEST_SLOT }
            && NameInGoldController.Instance.Season.End > Clock.UtcNow
            ? LobbyCard.TimeText((long)(NameInGoldController.Instance.Season.End - Clock.UtcNow).TotalSeconds)
        : reward.duration > 0 && reward.type != TokkaraPassReward.RewardType.voice_pack && RewardRendererHelper.Hours(reward) is var time
            && !RewardRendererHelper.GetRenderValues(reward).Text.Contains(time)
            ? time
        : "";
}
