namespace Duzu;

/// <summary>A few reasons to choose from, and a way out without any.</summary>
public sealed class GameExitSurvey : PopupBase, IPopupEnable
{
    [Bound] private SceneObject optionsContent = null!;
    [Bound] private GameExitSurveyOption Option = null!;
    [Bound] private Button submitButton = null!;

    private readonly List<GameExitSurveyOption> _rows = [];
    private string _selected = "";

    private static GameExitSurveyController Survey => GameExitSurveyController.Instance;

    public void OnPopupEnable()
    {
        foreach (var row in _rows) row.Object.Destroy();
        _rows.Clear();
        foreach (var id in Survey.OptionIds)
        {
            var row = Views.Copy(Option, optionsContent);
            row.Init(Survey.TokenOf(id), () => Select(id));
            _rows.Add(row);
        }
        _selected = "";
        RefreshSubmit();
    }

    private void RefreshSubmit() => submitButton.Interactable = _selected.Length > 0;

    private void Select(string id)
    {
        _selected = id;
        RefreshSubmit();
        Survey.LogButton("option_select", id);
    }

    private void OnSubmit() => Leave(_selected);
    private void OnSkip() => Leave("");

    private void Leave(string option)
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
        Survey.FinishExit(option);
    }

    public override bool OnBack()
    {
        OnSkip();
        return true;
    }
}

public sealed class GameExitSurveyOption : Component
{
    [Bound] private Label label = null!;

    public void Init(string token, Action selected)
    {
        label.UpdateTokenAndRefresh(token);
        var toggle = GetComponent<Toggle>()!;
        toggle.SetSilently(false);
        toggle.Changed += on => { if (on) selected(); };
    }
}
