/*
 * Explains rules in two pop-ups. GameplayDetailsForm takes a name as user data and collects its
 * sections from text keys built on that name. RuleTipForm shows a picture and lines from its
 * caller, and its button opens the first form with RuleDescKey as the name. Both clear their
 * column on opening, since the window is built apart from that and may hold the last content.
 */
namespace Vantry.Game;

/// <summary>Tells how something is played: all sections that the texts have for its name.</summary>
public sealed class GameplayDetailsForm : UGuiForm
{
    private Window m_Window = null!;
    private ScrollView m_Scroll = null!;
    private LinearBox m_Content = null!;

    protected override UINode Build() => PopUp(
        (m_Window = Ui.Window("", 660, 880, Ui.Scroll(Ui.Column().As(out m_Content)).As(out m_Scroll), Close)).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Content.DestroyChildren();
        m_Scroll.Offset = 0;
        if (userData is not string { Length: > 0 } name)
        {
            Log.Error("传入的玩法名称为空");
            return;
        }
        // A name without a title of its own gets the general one.
        m_Window.Title = Texts.Find($"UI/{name}Help") ?? Texts.Get("Common/RuleExplain");
        // Counts from 1 until a title is missing, so a gap ends the list: with Title1 and Title3
        // only the first section appears.
        for (int i = 1; Texts.Find($"UI/{name}Help/Title{i}") is { } section; i++)
        {
            m_Content.Add(Ui.Text(section, Role.Heading));
            m_Content.Add(Ui.Paragraph(Texts.Get($"UI/{name}Help/Content{i}"), Role.Note));
            m_Content.Add(new UINode("Space", 0, 10));
        }
        if (m_Content.ChildCount == 0)
        {
            Log.Error($"传入的玩法{name}没有说明文本多语言");
        }
    }
}

/// <summary>A card with an activity's rules.</summary>
public sealed class RuleTipFormParam
{
    public string BGPath = "";
    public List<string> DescList = [];

    /// <summary>The name under which more is told; none hides the button.</summary>
    public string RuleDescKey = "";
}

public sealed class RuleTipForm : UGuiForm
{
    private Image m_ImgBG = null!;
    private LinearBox m_TxtDesc = null!;
    private FaceButton m_BtnRuleDesc = null!;
    private RuleTipFormParam m_FormParam = new();

    protected override UINode Build() => PopUp(Ui.Window(Texts.Get("Common/RuleExplain"), 600, 700, Ui.Column(
        new Image().As(out m_ImgBG).Sized(0, 200), Ui.Column().As(out m_TxtDesc).Growing(),
        Ui.Button(Texts.Get("Common/RuleExplain"), Theme.Calm, () => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, m_FormParam.RuleDescKey)).As(out m_BtnRuleDesc).Sized(0, 70)), Close)
        .At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The parameters are required: another type fails at this cast, and null at the next line.
        m_FormParam = (RuleTipFormParam)userData!;
        m_ImgBG.ActiveSelf = m_FormParam.BGPath != "";
        // An empty path also clears the sprite left from an earlier opening.
        m_ImgBG.Sprite = m_FormParam.BGPath == "" ? null : Sprites.Get(m_FormParam.BGPath);
        m_TxtDesc.DestroyChildren();
        m_FormParam.DescList.ForEach(line => m_TxtDesc.Add(Ui.Paragraph(line, Role.Note)));
        m_BtnRuleDesc.ActiveSelf = m_FormParam.RuleDescKey != "";
    }
}
