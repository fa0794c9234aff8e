namespace Duzu;

/// <summary>Something other than money that a step of a ladder takes, such as clips.</summary>
public interface ILadderTierPurchaseRequirementHandler
{
    void OnConfigPayloadUpdated(LadderPayload configPayload);
    void OnRewardCollected();
    /// <summary>Whether something is still to be done for the step.</summary>
    bool HasPendingRequirement(int tierPointer);
    /// <param name="tierPointer">The step.</param>
    /// <param name="button">The button that waits while the step is taken, once nothing is left to be done.</param>
    /// <param name="from">Where its money flies from.</param>
    void HandlePurchaseAction(int tierPointer, Button button, Frame from);
}

/// <summary>A ladder with steps that take something other than money, such as clips.</summary>
public abstract class LadderSaleAbstractWithPurchaseHandlers : LadderSaleAbstract
{
    private readonly Dictionary<PurchaseType, ILadderTierPurchaseRequirementHandler> _purchaseRequirementHandlers = [];

    /// <summary>Told when less is to be done for a step.</summary>
    public News<int> OnTierPurchaseRequirementUpdated { get; } = new();

    public void RegisterTierPurchaseRequirementHandler(PurchaseType purchaseType, ILadderTierPurchaseRequirementHandler handler) =>
        _purchaseRequirementHandlers[purchaseType] = handler;

    /// <summary>Handles what a step takes besides money, such as clips; null for a step that is free, or sold.</summary>
    public ILadderTierPurchaseRequirementHandler? GetActivePurchaseRequirementHandler(int tierPointer) =>
        getTierReward(tierPointer) is { } tier ? _purchaseRequirementHandlers.GetValueOrDefault(tier.ResolvePurchaseType()) : null;

    internal void NotifyTierPurchaseRequirementUpdated(int tierPointer) => OnTierPurchaseRequirementUpdated.Tell(tierPointer);

    public override void SetConfigData(LadderPayload? configPayload)
    {
        foreach (var handler in _purchaseRequirementHandlers.Values) handler.OnConfigPayloadUpdated(configPayload ?? new());
        base.SetConfigData(configPayload);
    }

    public override void OnCollectReward(LadderSaleRewardResponse answer)
    {
        foreach (var handler in _purchaseRequirementHandlers.Values) handler.OnRewardCollected();
        base.OnCollectReward(answer);
    }
}
