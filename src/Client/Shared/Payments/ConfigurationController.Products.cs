using TW;

namespace Duzu;

// Products come with many configurations. They are collected, and handed to the payments together once no more configurations are on their way.
public sealed partial class ConfigurationController
{
    private ConfigObj currentPayments_ = new(), fetchedPayments_ = new();

    /// <param name="enterInFront">Whether these products come before those that were added earlier.</param>
    public void AddProductsToFetch(ConfigObj? obj, bool enterInFront = false)
    {
        foreach (var item in obj?.packs ?? [])
        {
            if (currentPayments_.packs.Exists(known => IsSame(known, item))) continue;
            currentPayments_.packs.RemoveAll(known => known.pkg_id == item.pkg_id);
            currentPayments_.packs.Insert(enterInFront ? 0 : currentPayments_.packs.Count, item);
        }
    }

    public void FetchProducts()
    {
        if (currentPayments_.packs.Count == 0 || DoesIncludeProduct(currentPayments_, fetchedPayments_)) return;
        PaymentController.Instance.AddNewProduct(currentPayments_);
        (fetchedPayments_, currentPayments_) = (currentPayments_, new());
    }

    private static bool IsSame(ConfigItem one, ConfigItem other) => one.pkg_id == other.pkg_id && one.price.SequenceEqual(other.price);

    /// <summary>Whether all products of <paramref name="fromObj"/> are in <paramref name="inObj"/>, for the same price.</summary>
    public bool DoesIncludeProduct(ConfigObj? fromObj, ConfigObj? inObj) =>
        fromObj is { packs.Count: > 0 } && inObj is { packs.Count: > 0 }
            && fromObj.packs.TrueForAll(item => inObj.packs.Exists(known => IsSame(known, item)));

    private void TakeProducts(ConfigObj products, bool packed)
    {
        AddProductsToFetch(products);
        FetchWhenLast(packed);
    }

    private void FetchWhenLast(bool packed)
    {
        if (!packed && pendingPaymentConfigs_ == 1) FetchProducts();
    }
}
