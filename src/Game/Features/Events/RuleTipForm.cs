/*
 * Shows the rules of an activity in a window, with an optional picture and at most six paragraphs.
 * The text nodes are made once with the form and Build puts them into the column. Each OnOpen then
 * fills them again from the RuleTipFormParam that the caller must pass as user data.
 */
namespace Vantry.Game;

/// <summary>What <c>RuleTipForm</c> shows: the rules of an activity.</summary>
public sealed class RuleTipFormParam
{
    /// <summary>The picture behind the rules.</summary>
    public string BGPath = "";
    public List<string> DescList = [];

    /// <summary>The name of the texts that explain more; "" hides the button for them.</summary>
    public string RuleDescKey = "";
}

public sealed class RuleTipForm : UGuiForm
{
    private const float c_Width = 620;
    private const float c_MinHeight = 250;
    /// <summary>
    /// Rules past this number are not shown, because OnOpen fills only the nodes made from it.
    /// </summary>
    private const int c_MaxRules = 6;

    private readonly Text[] m_TxtDesc = [.. Enumerable.Range(0, c_MaxRules).Select(static _ => Ui.Paragraph())];
    private Image m_ImgBG = null!;
    private TextButton m_BtnRuleDesc = null!;
    private RuleTipFormParam m_FormParam = new();

    protected override UINode Build()
    {
        var inside = Ui.Column(new Image().As(out m_ImgBG))
            .With(m_TxtDesc)
            .With(Ui.Spacer(), Ui.Button(Texts.Get("Common/Btn/More"), Theme.Calm, OnBtnRuleDesc).As(out m_BtnRuleDesc).Sized(0, 70));
        return AnimatePanel(
            Ui.Window(Texts.Get("Common/RuleExplain"), c_Width, c_MinHeight, inside, Close)
                .FitHeight(c_MinHeight)
                .AddBehind(new ElfView(Species.OldStarlace, ElfBody.Idle, 270), -190, 176)
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The parameter is kept in a field because OnBtnRuleDesc needs its RuleDescKey after the
        // opening.
        m_FormParam = (RuleTipFormParam)userData!;
        m_ImgBG.ActiveSelf = m_FormParam.BGPath != "";
        m_ImgBG.Sprite = m_FormParam.BGPath == "" ? null : Sprites.Get(m_FormParam.BGPath);
        for (int i = 0; i < m_TxtDesc.Length; i++)
        {
            // With two rules, nodes 0 and 1 show and nodes 2 to 5 are hidden and emptied, so
            // nothing stays from an earlier opening.
            m_TxtDesc[i].ActiveSelf = i < m_FormParam.DescList.Count;
            m_TxtDesc[i].Value = m_FormParam.DescList.ElementAtOrDefault(i) ?? "";
        }

        m_BtnRuleDesc.ActiveSelf = m_FormParam.RuleDescKey != "";
    }

    private void OnBtnRuleDesc() => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, m_FormParam.RuleDescKey);
}
