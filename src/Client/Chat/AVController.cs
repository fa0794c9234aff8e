/*
 * Holds the player's voice chat packs and balance and sorts the packs by how they are paid for. At
 * login the whole record is replaced and the store is asked for prices; a later receipt only
 * updates the balance inside the record that is there.
 */
namespace Duzu;

/// <summary>Whether a player may talk at the table, and what they have of it. There is no line for voices yet.</summary>
public sealed class AVController : AbstractController<AVController>
{
    public VoiceChatInfo VoiceChatInfo { get; private set; } = new();
    public void SetVoiceChatInfo(VoiceChatInfo info) => VoiceChatInfo = info;

    public bool IsEligibleForVoiceChat() => ExperimentController.Instance.GetVariantForExperiment(ExperimentNames.VOICE_CHAT) > 1;

    /// <summary>
    /// Null for a player outside the experiment as well as when no pack is paid for in this way.
    /// GetStorePacks doesn't ask about the experiment.
    /// </summary>
    private VoiceChatInfo.VoicePack? Pack(VoiceChatInfo.PurchaseType with) => IsEligibleForVoiceChat() ? VoiceChatInfo.VoicePacks.Values.FirstOrDefault(pack => pack.PurchaseWith == with) : null;
    public VoiceChatInfo.VoicePack? GetCashPack() => Pack(VoiceChatInfo.PurchaseType.CASH);
    public VoiceChatInfo.VoicePack? GetAdsPack() => Pack(VoiceChatInfo.PurchaseType.ADS);
    public List<VoiceChatInfo.VoicePack> GetStorePacks() => [.. VoiceChatInfo.VoicePacks.Values.Where(pack => pack.PurchaseWith == VoiceChatInfo.PurchaseType.MONEY)];

    /// <summary>Asks the platform's store for the prices.</summary>
    public void FetchStoreProduct()
    {
        ConfigurationController.Instance.AddProductsToFetch(new() { packs = [.. GetStorePacks().Select(pack => new TW.ConfigItem { pkg_id = pack.PkgId, price = [.. pack.PurchaseAmount] })] });
        ConfigurationController.Instance.FetchProducts();
    }
}

public static partial class LoginSteps
{
    public static readonly bool VoiceChat = Login.Add(answer =>
    {
        if (answer.OfflineUser) return;
        // An answer without voice chat data gives an empty record, so what an earlier login left
        // doesn't stay.
        AVController.Instance.SetVoiceChatInfo(answer.user.Node["voiceChatInfo"].As(node => new VoiceChatInfo(node)) ?? new());
        AVController.Instance.FetchStoreProduct();
    });
    public static readonly bool VoiceChatBalance = Receipt.Add(receipt =>
    {
        if (receipt.Node["voiceChatBalanceInfo"] is { Exists: true } balance) AVController.Instance.VoiceChatInfo.updateBalance(balance);
    });
}
