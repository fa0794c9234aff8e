namespace Duzu;

/// <summary>A switch that a feature has in the settings: one of its rows.</summary>
public sealed class SettingSwitch
{
    /// <summary>The name in statistics, such as "piggy".</summary>
    public required string Name { get; init; }
    /// <summary>The picture; asked each time, as is the name.</summary>
    public required Func<string> Picture { get; init; }
    public required Func<string> Token { get; init; }
    public Func<bool> IsThere { get; init; } = () => true;
    public required Func<bool> IsOn { get; init; }
    /// <summary>Changes the setting; ends when that has worked, or failed.</summary>
    public required Func<bool, Task> Set { get; init; }
}

/// <summary>What a feature shows in the settings under a tab of its own.</summary>
public interface ISettingsTab { bool IsThere { get; } }

/// <summary>The row of a <see cref="SettingSwitch"/> in the settings.</summary>
public sealed class SettingRow : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Name = null!;
    [Bound] private Toggle Switch = null!;
    private SettingSwitch setting_ = null!;
    private int presses_;

    public void Show(SettingSwitch setting)
    {
        setting_ = setting;
        PreferenceView.Follow(Switch, setting.Name, "settings_" + setting.Name, on => Log.Watch(Set(on)));
    }

    public void Refresh()
    {
        Object.SetActive(setting_.IsThere());
        Icon.Art = setting_.Picture();
        Name.UpdateTokenAndRefresh(setting_.Token());
        Switch.SetSilently(setting_.IsOn());
    }

    private async Task Set(bool on)
    {
        var press = ++presses_;
        await setting_.Set(on);
        // Who has pressed again sees their last choice until it's answered.
        if (press == presses_ && Switch.Exists()) Switch.SetSilently(setting_.IsOn());
    }
}
