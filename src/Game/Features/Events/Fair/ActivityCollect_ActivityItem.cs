/*
 * Builds one booth card of the fair: awning, picture, name and a line for the remaining time. The
 * form that creates it passes in the click action and the scope that holds its red dot, and calls
 * RefreshCountDown as time goes by.
 */
namespace Vantry.Game;

/// <summary>The booth of an activity, with its name and its remaining time.</summary>
public sealed class ActivityCollect_ActivityItem : Button
{
    private static readonly SKColor[] s_AwningColors = [Theme.Stop, Theme.Calm, Theme.Buy, Theme.Title, Colors.Rgb(0xFF9EC0), Theme.Go];
    private readonly Text m_ActivityCountDown;

    /// <param name="place">The position in the list, which decides the colour of the awning.</param>
    public ActivityCollect_ActivityItem(ActivityContainerFormItemModel model, int place, Scope scope, Action clicked)
        : base("Booth")
    {
        Model = model;
        // The colours repeat after the sixth booth: place 7 gives 7 % 6 = 1, the colour of the
        // second.
        var color = s_AwningColors[place % s_AwningColors.Length];
        this.With(
            Ui.Card().Stretched(8, 0, 8, 20),
            Ui.Glow(0, color.Lighten(0.45f)).FromTopLeft(28, 66, 150),
            new Surface("Awning", PageSurfaces.Awning, 24) { Color = color }.FromTopLeft(0, 0, 206, 64),
            Ui.Picture(model.ImagePath, 112).FromTopLeft(47, 86, 112),
            Ui.Text(model.ActivityName, Role.Body, 0.5f).FromTopLeft(16, 206, 174, 34),
            Ui.Text("", Role.Tiny, 0.5f).As(out m_ActivityCountDown).FromTopLeft(16, 242, 174, 26)
        );
        Clicked += clicked;
        scope.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(this, model.RedDotPath) { Corner = new Vector2(6, 14) });
        RefreshCountDown();
    }

    public ActivityContainerFormItemModel Model { get; }

    /// <summary>
    /// TimeTxt is empty for permanent activities and those that haven't begun, so both show the
    /// EveryDay text.
    /// </summary>
    public void RefreshCountDown() =>
        m_ActivityCountDown.Value = Model.TimeTxt is { Length: > 0 } left ? left : Texts.Get("UI/Fair/EveryDay");
}
