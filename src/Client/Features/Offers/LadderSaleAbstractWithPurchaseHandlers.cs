namespace Duzu;

/// <summary>What a step takes that is neither free nor sold.</summary>
public interface ILadderTierPurchaseRequirementHandler
{
    void OnConfigPayloadUpdated(LadderPayload configPayload);
    void OnRewardCollected();
    /// <summary>Something is still to be done for it.</summary>
    bool HasPendingRequirement(int tierPointer);
    /// <param name="tierPointer">The step.</param>
    /// <param name="button">It waits while the step is taken, once nothing is left to be done.</param>
    /// <param name="from">Where its money flies from.</param>
    void HandlePurchaseAction(int tierPointer, Button button, Frame from);
}

/// <summary>A ladder with steps that take something else than money.</summary>
public abstract class LadderSaleAbstractWithPurchaseHandlers : LadderSaleAbstract
{
    private readonly Dictionary<PurchaseType, ILadderTierPurchaseRequirementHandler> _purchaseRequirementHandlers = [];

    /// <summary>Less is to be done for that step.</summary>
    public News<int> OnTierPurchaseRequirementUpdated { get; } = new();

    public void RegisterTierPurchaseRequirementHandler(PurchaseType purchaseType, ILadderTierPurchaseRequirementHandler handler) =>
        _purchaseRequirementHandlers[purchaseType] = handler;

    /// <summary>Null for a step that is free, or sold.</summary>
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
