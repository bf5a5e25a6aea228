/*
 * Draws the row of one news column, with a subscribe button or a tick at its right end. The
 * constructor builds the row with empty texts; InitItem then supplies the id, the texts and the
 * action, and SetGotState swaps button and tick.
 */
namespace Vantry.Game;

/// <summary>A column of news that the player can subscribe to.</summary>
public sealed class SubscribeItem : UINode
{
    private readonly UINode btnObj;
    private readonly UINode alreadyObj;
    private Action? m_callback;

    public SubscribeItem(string icon)
        : base(nameof(SubscribeItem))
    {
        // The callback is looked up at the time of the tap, so InitItem can replace it at each
        // opening. Before the first InitItem, a tap does nothing.
        btnObj = Ui.Button(Texts.Get("UI/Subscribe/One"), Theme.Calm, () => m_callback?.Invoke()).Named("BtnSubscribe").Sized(170, 62);
        alreadyObj = Ui.Tick(44).AtAnchor(0.5f, 0.5f);
        var texts = Ui.Column(Ui.Text("").As(out var title), Ui.Paragraph("", Role.Tiny).As(out var note)).Flexible();
        texts.Gap = 2;
        Title = title;
        Note = note;
        Add(Ui.CardRow(104, Ui.Picture(icon, 68), texts, Ui.Box(170, 62, btnObj, alreadyObj)).Stretched());
        // The height equals that of the card row above.
        SizeDelta = Preferred = new Vector2(0, 104);
    }

    public string templateID { get; private set; } = "";

    private Text Title { get; }
    private Text Note { get; }

    /// <param name="callback">Called when the player subscribes.</param>
    public void InitItem(string id, Action callback)
    {
        templateID = id;
        m_callback = callback;
        Title.Value = Texts.Get($"Letter/{id}/Title");
        Note.Value = Texts.Get($"UI/Subscribe/{id}");
    }

    public void SetGotState(bool isGot)
    {
        btnObj.ActiveSelf = !isGot;
        alreadyObj.ActiveSelf = isGot;
    }
}
