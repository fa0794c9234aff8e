namespace Duzu;

/// <summary>The season's card in the lobby. Besides what every entry shows, it says which pass the player has, and that something can be collected.</summary>
public sealed class TokkaraPassLobbyButton : LobbyCard
{
    [Bound] private Label CurrentProgressText = null!;
    [Bound] private SceneObject PaidTier = null!, DiamondTier = null!, ClaimButton = null!;

    public override void UpdateDynamicUI()
    {
        base.UpdateDynamicUI();
        var pass = TokkaraPassController.Instance;
        PaidTier.SetActive(pass.IsTokkaraPassBought() && !pass.IsDiamondPassBought());
        DiamondTier.SetActive(pass.IsDiamondPassBought());
        ClaimButton.SetActive(pass.IsClaimRewardAvailable());
    }

    protected override void ShowProgress(EventMileStoneMetaForView progress) =>
        CurrentProgressText.Text = progress.IsDone ? "" : $"{progress.currentProgress} / {progress.totalProgress}";
}
