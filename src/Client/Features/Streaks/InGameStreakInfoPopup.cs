namespace Duzu;

/// <summary>What fills the streak at this table, and what costs tokens.</summary>
public sealed class InGameStreakInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private InGameStreakInfoPopupItemView itemPrefab = null!;
    [Bound] private SceneObject movesParent = null!;
    [Bound] private Label decayTokenAmountTxt = null!, decayWarningTxt = null!;

    private readonly List<InGameStreakInfoPopupItemView> items_ = [];

    public void OnPopupEnable()
    {
        foreach (var item in items_) item.Object.Destroy();
        items_.Clear();
        if (InGameStreakController.Instance.CurrentConfig is not { } config) return;
        foreach (var definition in InGameStreakMoveDefinition.All)
        {
            if (config.GetMoveTokenCount(definition.move) is not (not 0 and var tokens)) continue;
            var item = Views.Copy(itemPrefab, movesParent);
            item.Setup(definition, tokens);
            items_.Add(item);
        }
        decayWarningTxt.Object.Parent!.SetActive(config.decay != null);
        if (config.decay is not { } decay) return;
        decayTokenAmountTxt.Text = $"−{decay.zeroSpPenalty}";
        decayWarningTxt.UpdateTokenAndRefresh("IGS_NOPROGRESS_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{decay.zeroSpTurns}" });
    }

    private void OnOkPressed() => Hide();
}

/// <summary>One move, and the tokens that it brings or costs.</summary>
public sealed class InGameStreakInfoPopupItemView : Component
{
    [Bound] private Picture moveImage = null!;
    [Bound] private Label descriptionText = null!, tokenCountText = null!;

    public void Setup(InGameStreakMoveDefinition move, int tokens)
    {
        moveImage.Art = move.image;
        descriptionText.UpdateTokenAndRefresh(move.textLocalizationKey);
        tokenCountText.Text = tokens > 0 ? $"+{tokens}" : $"−{-tokens}";
    }
}
