using TW;

namespace Duzu;

public sealed partial class PaymentController
{
    private readonly Dictionary<string, ConfigItem> products_ = [];

    /// <summary>All that is sold for money, by the store's ids; a platform store that is connected looks its prices up.</summary>
    public IReadOnlyDictionary<string, ConfigItem> Products => products_;

    public void AddNewProduct(ConfigObj configObj)
    {
        foreach (var item in configObj.packs) products_[item.pkg_id] = item;
    }
}
