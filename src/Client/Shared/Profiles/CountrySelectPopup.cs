/*
 * Shows the countries as a list of cards and hands the chosen id to the caller. Choose has to be
 * called before the popup is of use: it sets the selection, sorts the list and keeps the callback.
 * A tap only moves the tick; the callback runs when the player saves.
 */
namespace Duzu;

/// <summary>Asks for the player's country. The present one stands first.</summary>
public sealed class CountrySelectPopup : PopupBase
{
    [Bound] private CellList Menu = null!;
    /// <summary>
    /// A copy of its own, because Choose sorts it and the shipped list must keep its order.
    /// </summary>
    private readonly List<Country> countries_ = [.. CountriesConfiguration.Shipped.countries];
    private Country SelectedCountry = new();
    private Action<string>? chosen_;

    protected override void OnCreated() =>
        Menu.Fill = (index, cell) => cell.GetComponent<CountryCard>()!.Setup(countries_[index], countries_[index] == SelectedCountry, Select);

    public void Choose(string country, Action<string> chosen)
    {
        (SelectedCountry, chosen_) = (CountriesConfiguration.Shipped.GetCountryById(country), chosen);
        countries_.Sort(new CountriesConfiguration.CountryComparer(SelectedCountry));
        Menu.Count = countries_.Count;
        Menu.View.Offset = default;
    }

    private void Select(Country country)
    {
        SoundManager.Instance.PlayClickSound();
        SelectedCountry = country;
        // Redraws the ticks without sorting again, so the rows stay where the player sees them.
        Menu.Refresh();
    }

    private void OnSavePressed()
    {
        TW.StatsController.CountV2("button", 1, "country", SelectedCountry.id);
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_2, SOUNDPOOL.COMMON);
        chosen_?.Invoke(SelectedCountry.id);
        Hide();
    }
}

public sealed class CountryCard : Component
{
    [Bound] private CountryFlag Flag = null!;
    [Bound] private Label CountryText = null!;
    [Bound] private SceneObject TickGroup = null!;
    private Country country_ = new();
    private Action<Country>? select_;

    /// <summary>
    /// Subscribed once and reading the fields at the time of the click, so that Setup can give the
    /// card another country without adding a second handler.
    /// </summary>
    protected override void OnCreated() => GetComponent<Button>()!.Clicked += () => select_?.Invoke(country_);

    public void Setup(Country country, bool isSelected, Action<Country> select)
    {
        (country_, select_) = (country, select);
        Flag.Show(country);
        CountryText.UpdateTokenAndRefresh(country.Token);
        TickGroup.SetActive(isSelected);
    }
}
