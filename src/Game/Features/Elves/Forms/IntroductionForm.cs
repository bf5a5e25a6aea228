namespace Vantry.Game;

/// <summary>The base of forms that introduce a new elf: its name and description, and a gift for showing it to friends.</summary>
public abstract class IntroductionForm : UGuiForm
{
    private const int m_ShareNum = 10203, c_ShareLevel = 2;

    private Text m_TxtName = null!, m_TxtDesc = null!, m_ShareText = null!;
    private UINode m_Share = null!, m_ShareItemImg = null!;
    private DRElfConfig? m_currentElfConfig;

    /// <summary>Builds the content of the sheet.</summary>
    /// <param name="more">Nodes below the name.</param>
    protected LinearBox BuildWords(params ReadOnlySpan<UINode> more) => Ui.Column([
        Ui.Text("", Role.Heading, 0.5f).As(out m_TxtName), .. more, Ui.Paragraph("", Role.Soft, 0.5f).As(out m_TxtDesc),
        new UINode("Share").As(out m_Share).Sized(0, 96).With(
            Ui.Button(Texts.Say("给朋友看看"), Theme.Calm, OnBtnShare, "MainUI/Function/Friends").Named("BtnShare").Put(95, 30, 310, 64),
            new UINode("Gift").As(out m_ShareItemImg).Put(425, 38, 160, 48), Ui.Text("", Role.Tiny, 0.5f).As(out m_ShareText).Put(0, 0, 690, 26))]);

    /// <param name="isNew">Whether the player meets this elf for the first time. Otherwise only its name is shown.</param>
    protected void Introduce(DRElfConfig elf, string name, bool isNew = true)
    {
        m_currentElfConfig = elf;
        (m_TxtName.Value, m_TxtDesc.Value, m_TxtDesc.ActiveSelf) = (name, elf.Desc, isNew);
        m_ShareItemImg.DestroyChildren();
        var share = GameEntry.ConfigTable.Tables.DTShare.GetOrDefault(m_ShareNum);
        m_Share.ActiveSelf = isNew && share?.ShareReward != null && UserDataManager.Instance.GetLevel() >= c_ShareLevel;
        if (m_Share.ActiveSelf)
        {
            m_ShareText.Value = Texts.Get(share!.RewardTxt);
            m_ShareItemImg.Add(Ui.Pill(UIExtension.GetUIEntityAssetName(share.ShareReward!.ID), $"+{share.ShareReward.Num}"));
        }
    }

    private void OnBtnShare() => WhileOpen.OpenUISubView(UISubViewId.ShareView, new ShareParam(this, m_ShareNum, m_currentElfConfig?.ID ?? 0, m_ShareItemImg.DestroyChildren));
}
