namespace Duzu;

/// <summary>How a test purchase ends. Players only pay, or leave.</summary>
public enum TestCheckout
{
    Leave, Pay, Refuse,
    /// <summary>The order is paid, but the game doesn't hear of it.</summary>
    Interrupt,
}

/// <summary>The test store's checkout: it stands where a store would ask for money, and says that it takes none.</summary>
public sealed class TestCheckoutPopup : PopupBase, IPopupDisable
{
    [Bound] private Picture Goods = null!;
    [Bound] private Label GoodsName = null!, Price = null!;
    [Bound] private SceneObject OtherEnds = null!;
    private TaskCompletionSource<TestCheckout>? answer_;

    /// <summary>Whether the checkout also has buttons that let a payment fail, for developers and tests.</summary>
    internal static bool HasOtherEnds { get; set; } = ConstantsDuzu.DEVELOPMENT_MODE == "dev";

    /// <summary>
    /// Opens the checkout, and returns how the purchase ends. While one is open, whoever asks for another gets <see cref="TestCheckout.Leave"/>.
    /// </summary>
    public static async Task<TestCheckout> Ask(TW.ConfigItem product)
    {
        if (PopupController.Instance.IsActive(POPUPS.TEST_CHECKOUT_POPUP)
            || PopupController.Instance.CreateAndGetPopup(POPUPS.TEST_CHECKOUT_POPUP) is not { } popup)
            return TestCheckout.Leave;
        var checkout = popup.GetComponent<TestCheckoutPopup>()!;
        checkout.Goods.Art = Art.Pictures.Named(product.image) ?? "Art/gift";
        checkout.GoodsName.Text = product.description_text;
        checkout.Price.Text = BundleController.PriceOf("", product.price);
        checkout.OtherEnds.SetActive(HasOtherEnds);
        var answer = checkout.answer_ = new();
        PopupController.Instance.ShowPopup(popup);
        return await answer.Task;
    }

    private void OnPay() => End(TestCheckout.Pay);
    private void OnRefuse() => End(TestCheckout.Refuse);
    private void OnInterrupt() => End(TestCheckout.Interrupt);

    private void End(TestCheckout choice)
    {
        SoundManager.Instance.PlayClickSound();
        if (answer_?.TrySetResult(choice) == true) Hide();
    }

    public void OnPopupDisable() => answer_?.TrySetResult(TestCheckout.Leave);
}

public static partial class POPUPS
{
    public static readonly int TEST_CHECKOUT_POPUP = Add("Popups/Common/TestCheckout");
}
