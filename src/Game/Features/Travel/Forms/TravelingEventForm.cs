/*
 * Presents the choice event that TravelMgr has as current and sends the chosen answer back to it.
 * Build lays out a title, a picture, a message and three buttons once; OnOpen fills them from the
 * tables by the event's number, which is also the key of the choice row. A button calls
 * BtnChoiceEvent, which sends the answer, counted from 1, and closes the form.
 */
namespace Vantry.Game;

/// <summary>An event on a journey in which the player chooses one of three answers.</summary>
public sealed class TravelingEventForm : UGuiForm
{
    private const int c_Answers = 3;

    private readonly TextButton[] ListBtn = new TextButton[c_Answers];
    private readonly Image[] m_Icons = new Image[c_Answers];
    private Text m_Title = null!;
    private Text m_Message = null!;
    private Image m_EventPic = null!;

    protected override UINode Build()
    {
        var panel = Ui.Panel().Sized(690, 1010).AtAnchor(0.5f, 0.5f);
        panel.Add(Ui.Ribbon("...", 560, 38).AtAnchor(0.5f, 1, 0, 36));
        // Looks up the ribbon's text, so it must run before other nodes with a text are added to
        // the panel.
        m_Title = panel.GetInChildren<Text>(true)!;
        panel.Add(new Image().As(out m_EventPic).FromTopLeft(45, 62, 600, 400));
        panel.Add(Ui.Paragraph("", Role.Body, 0.5f).As(out m_Message).FromTopLeft(45, 476, 600, 130));
        for (int i = 0; i < c_Answers; i++)
        {
            // A copy for each button. A lambda that captured i would read its value after the
            // loop.
            int answer = i + 1;
            ListBtn[i] = panel.Add(
                Ui.Button("", Theme.Cream, () => BtnChoiceEvent(answer))
                    .Named($"BtnAnswer{answer}")
                    .FromTopLeft(45, 622 + i * 122, 600, 108)
            );
            ListBtn[i].Add(new Image().Sized(76).AtAnchor(0, 0.5f, 22, 4)).As(out m_Icons[i], "Icon");
            // Must remain the last child of the button, because OnOpen finds the text through
            // Children[^1].
            ListBtn[i].Add(Ui.Paragraph("", Role.Body).Named("Text").Stretched(116, 14, 20, 6));
        }

        return AnimatePanel(panel);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var tables = GameEntry.ConfigTable.Tables;
        int id = TravelMgr.Instance.EventId;
        if (tables.DTTravelChoiceEvent.GetOrDefault(id) is not { } row)
        {
            Log.Error($"There is no choice {id}.");
            return;
        }

        m_Title.Value = Texts.Get(tables.DTTravelEvent.GetOrDefault(id)?.KeyName);
        m_Message.Value = Texts.Get(row.EventDetails);
        m_EventPic.Sprite = Sprites.Get("PackageTravelBig/" + row.EventPic);
        (string Icon, string Words)[] answers =
        [
            (row.EventChoice1Icon, row.EventChoice1Details),
            (row.EventChoice2Icon, row.EventChoice2Details),
            (row.EventChoice3Icon, row.EventChoice3Details),
        ];
        // The answers come from three fixed columns, so a larger c_Answers would need more entries
        // in the array above.
        for (int i = 0; i < c_Answers; i++)
        {
            m_Icons[i].Sprite = Sprites.Get(UIExtension.GetTravelEventIcon(answers[i].Icon));
            ((Text)ListBtn[i].Children[^1]).Value = Texts.Get(answers[i].Words);
        }
    }

    private void BtnChoiceEvent(int index)
    {
        TravelMgr.Instance.C_USER_TRAVEL_EVENT_CHOICES(index);
        GameEntry.UI.CloseUIForm(this);
    }
}
