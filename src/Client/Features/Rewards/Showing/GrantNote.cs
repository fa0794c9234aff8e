namespace Duzu;

/// <summary>What is to be said of a thing that was won: what it's like, or how much of it is still missing.</summary>
public sealed class GrantNote : Component
{
    [Bound] private Label Description = null!, InventoryFragmentsText = null!, AssetNameText = null!, AssetLevelText = null!;
    [Bound] private SceneObject AssetLayer = null!, upgradeAvailableLayer = null!, ReadyToClaim = null!;
    [Bound] private ProgressBar ProgressBlueBar = null!;

    /// <summary>Whether the last piece has come with it.</summary>
    public bool Show(TokkaraPassReward reward)
    {
        var card = reward is { type: TokkaraPassReward.RewardType.fragments, assetId: { } thing } ? InventoryController.Instance.FindCard(thing) : null;
        var text = card != null ? "" : Describe(reward);
        Object.SetActive(card != null || text.Length > 0);
        if (!Object.ActiveSelf) return false;
        Object.MoveToFront();
        Description.Object.SetActive(card == null);
        ProgressBlueBar.Object.SetActive(card != null);
        AssetLayer.SetActive(card != null);
        Description.UpdateTextAndRefresh(text);
        if (card == null) return false;
        // At its highest level there is nothing to collect them for.
        var (now, goal) = (card.Fragments, card.MaxFragments);
        ProgressBlueBar.Max = Math.Max(1, goal);
        AssetNameText.UpdateTokenAndRefresh(card.Item.Title);
        AssetLevelText.Object.SetActive(card.IsOwned);
        if (goal > 0) AssetLevelText.UpdateTokenAndRefresh("LEVEL_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{card.Level}" });
        else AssetLevelText.UpdateTokenAndRefresh("CC_MAX_LEVEL_TOKEN");
        upgradeAvailableLayer.SetActive(card.IsUpgradePossible);
        ReadyToClaim.SetActive(card.state == InventoryCardState.FRAGMENTS_COMPLETE);
        InventoryFragmentsText.Text = goal > 0 ? $"{now} / {goal}" : $"+{reward.quantity}";
        if (goal > 0) _ = Tween.Number((float)Math.Max(0, now - reward.quantity), now, .6f, value => ProgressBlueBar.Value = value).Ease(Ease.OutQuad).Target(ProgressBlueBar);
        else ProgressBlueBar.Value = 1;
        return goal > 0 && now >= goal;
    }

    /// <summary>Things have words of their own. Of privileges the card says only how much.</summary>
    private static string Describe(TokkaraPassReward reward)
    {
        var (look, language) = (RewardRendererHelper.GetRenderValues(reward), LanguageManager.Instance);
        if (reward.IsAssetReward || reward.type == TokkaraPassReward.RewardType.trail) return TWLanguageManager.Instance.ContainsToken(look.Token + "_INFO") ? language.GetText(look.Token + "_INFO") : "";
        if (look.Token.Length == 0 || look.Text.Length == 0) return "";
        // Others have their name on the card.
        if (language.GetText(look.Token) is var name && look.Text.Contains(name)) return "";
        return name + (reward.duration > 0 && !look.Text.Contains(TimeOf(reward)) ? $" ({TimeOf(reward)})" : "");
    }

    private static string TimeOf(TokkaraPassReward reward) => Utils.FormatOneTime(3600L * reward.duration);
}
