/*
 * Supplies a single OnProducts row, whose callback makes ConfigurationController fetch the
 * products.
 */
namespace Duzu;

public sealed class PaymentFeature : Feature
{
    public override IEnumerable<object> Rows => [new OnProducts(() => ConfigurationController.Instance.FetchProducts())];
}
