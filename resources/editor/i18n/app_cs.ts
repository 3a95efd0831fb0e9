<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="cs_CZ" sourcelanguage="en">
<context>
    <name>AIFailure</name>
    <message>
        <source>This recognition server has no AI service. To use AI, enter an account of a server that has one under Settings &gt; Edit Configuration &gt; Tarvik.</source>
        <translation>Tento rozpoznávací server nemá službu AI. Chcete-li AI používat, zadejte v Nastavení &gt; Upravit konfiguraci &gt; Tarvik účet serveru, který ji má.</translation>
    </message>
    <message>
        <source>Your account may not use the AI service. Ask for the right to it, or enter another account under Settings &gt; Edit Configuration &gt; Tarvik.</source>
        <translation>Váš účet nesmí používat službu AI. Požádejte o oprávnění, nebo zadejte jiný účet v Nastavení &gt; Upravit konfiguraci &gt; Tarvik.</translation>
    </message>
    <message>
        <source>The AI service can't be reached. Check the network connection and try again.</source>
        <translation>Služba AI není dostupná. Zkontrolujte síťové připojení a zkuste to znovu.</translation>
    </message>
    <message>
        <source>The AI service gave an answer that can't be used. Try again, perhaps in other words.</source>
        <translation>Odpověď služby AI nelze použít. Zkuste to znovu, třeba jinými slovy.</translation>
    </message>
    <message>
        <source>The AI service is too busy or out of order. Try again later.</source>
        <translation>Služba AI je přetížená nebo mimo provoz. Zkuste to později.</translation>
    </message>
</context>
<context>
    <name>ActionBlockWidget</name>
    <message>
        <source>(loading…)</source>
        <translation>(načítá se…)</translation>
    </message>
    <message>
        <source>+ NEW</source>
        <translation>+ NOVÉ</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Smazat</translation>
    </message>
    <message>
        <source>ELSE</source>
        <translation>JINAK</translation>
    </message>
    <message>
        <source>Edit…</source>
        <translation>Upravit…</translation>
    </message>
    <message>
        <source>Run</source>
        <translation>Spustit</translation>
    </message>
    <message>
        <source>Run and continue</source>
        <translation>Spustit a pokračovat</translation>
    </message>
    <message>
        <source>Run to end of block</source>
        <translation>Spustit do konce bloku</translation>
    </message>
    <message>
        <source>TRUE</source>
        <translation>PRAVDA</translation>
    </message>
    <message>
        <source>~ EDIT</source>
        <translation>~ ZMĚNA</translation>
    </message>
    <message>
        <source>− DEL</source>
        <translation>− SMAZAT</translation>
    </message>
</context>
<context>
    <name>ActionDescriptionsPanel</name>
    <message>
        <source>Inspector</source>
        <translation>Inspektor</translation>
    </message>
    <message>
        <source>↻ Sync</source>
        <translation>↻ Synchronizovat</translation>
    </message>
    <message>
        <source>Description</source>
        <translation>Popis</translation>
    </message>
    <message>
        <source>Describe the goal of this action…</source>
        <translation>Popište cíl této akce…</translation>
    </message>
    <message>
        <source>Detail</source>
        <translation>Podrobnosti</translation>
    </message>
    <message>
        <source>Waiting for technical parameters…</source>
        <translation>Čeká se na technické parametry…</translation>
    </message>
</context>
<context>
    <name>BlockEditor</name>
    <message>
        <source>Type an instruction to let AI create your first action</source>
        <translation>Napište pokyn a AI vytvoří vaši první akci</translation>
    </message>
</context>
<context>
    <name>ExecuteSQLAction</name>
    <message>
        <source>All required fields must be filled in: username, server, port and database.</source>
        <translation>Musí být vyplněna všechna povinná pole: uživatelské jméno, server, port a databáze.</translation>
    </message>
    <message>
        <source>No SQL driver is available! Please ensure a driver is installed.</source>
        <translation>Není k dispozici žádný ovladač SQL! Nainstalujte prosím některý ovladač.</translation>
    </message>
    <message>
        <source>The variable name field must be filled in!</source>
        <translation>Název proměnné musí být vyplněn!</translation>
    </message>
</context>
<context>
    <name>Failure</name>
    <message>
        <source>the file {1} has another encoding than {0}. Turn on "Show additional settings", and type under "Encoding" the one in which it was saved. Spreadsheets on Windows mostly take cp1252</source>
        <translation>soubor {1} má jiné kódování než {0}. Zapněte „Zobrazit pokročilá nastavení“ a do pole „Kódování“ napište to, ve kterém byl uložen. Tabulkové programy ve Windows používají většinou cp1250</translation>
    </message>
    <message>
        <source>{} is a workbook, and no CSV file. Save it as CSV in your spreadsheet program</source>
        <translation>{} je sešit, a ne soubor CSV. Uložte jej v tabulkovém programu jako CSV</translation>
    </message>
    <message>
        <source>text</source>
        <translation>text</translation>
    </message>
    <message>
        <source>button</source>
        <translation>tlačítko</translation>
    </message>
    <message>
        <source>icon</source>
        <translation>ikona</translation>
    </message>
    <message>
        <source>text area</source>
        <translation>textová oblast</translation>
    </message>
    <message>
        <source>input field</source>
        <translation>vstupní pole</translation>
    </message>
    <message>
        <source>check box</source>
        <translation>zaškrtávací pole</translation>
    </message>
    <message>
        <source>radio button</source>
        <translation>přepínač</translation>
    </message>
    <message>
        <source>switch</source>
        <translation>vypínač</translation>
    </message>
    <message>
        <source>number</source>
        <translation>číslo</translation>
    </message>
    <message>
        <source>picture</source>
        <translation>obrázek</translation>
    </message>
    <message>
        <source>area</source>
        <translation>oblast</translation>
    </message>
    <message>
        <source>{kind} '{text}'</source>
        <translation>{kind} „{text}“</translation>
    </message>
    <message>
        <source>{element} with the index {index}</source>
        <translation>{element} s indexem {index}</translation>
    </message>
    <message>
        <source>no {element} on the screen after {seconds} s</source>
        <translation>{element} není po {seconds} s na obrazovce</translation>
    </message>
    <message>
        <source>no {element} on the screen</source>
        <translation>{element} není na obrazovce</translation>
    </message>
    <message>
        <source>{element} is still on the screen after {seconds} s</source>
        <translation>{element} je po {seconds} s stále na obrazovce</translation>
    </message>
    <message>
        <source>{element} is still on the screen</source>
        <translation>{element} je stále na obrazovce</translation>
    </message>
    <message>
        <source>no {element}, although the robot has scrolled to the end</source>
        <translation>{element} chybí, ačkoli robot posunul obsah až na konec</translation>
    </message>
    <message>
        <source>{count} elements on the screen fit {element}. Say which one is meant: by "Element index", or by what it stands beside.</source>
        <translation>{count} prvků na obrazovce odpovídá: {element}. Určete, který je míněn: polem „Index prvku“ nebo tím, vedle čeho stojí.</translation>
    </message>
    <message>
        <source>the working area is not on the screen</source>
        <translation>pracovní oblast není na obrazovce</translation>
    </message>
    <message>
        <source>what the robot looks for keeps moving on the screen</source>
        <translation>to, co robot hledá, se na obrazovce stále pohybuje</translation>
    </message>
    <message>
        <source>there is no file {}</source>
        <translation>soubor {} neexistuje</translation>
    </message>
    <message>
        <source>the file {} can't be used: another program holds it, or you have no right to it</source>
        <translation>soubor {} nelze použít: drží ho jiný program, nebo k němu nemáte právo</translation>
    </message>
    <message>
        <source>{} is a folder, and no file</source>
        <translation>{} je složka, a ne soubor</translation>
    </message>
    <message>
        <source>the disk is full</source>
        <translation>disk je plný</translation>
    </message>
    <message>
        <source>there is no variable {}</source>
        <translation>proměnná {} neexistuje</translation>
    </message>
    <message>
        <source>there is no column or entry {}</source>
        <translation>sloupec ani položka {} neexistuje</translation>
    </message>
    <message>
        <source>{} is no whole number</source>
        <translation>{} není celé číslo</translation>
    </message>
    <message>
        <source>{} is no number</source>
        <translation>{} není číslo</translation>
    </message>
    <message>
        <source>the field made '{0}' of '{1}'. Type {2} instead</source>
        <translation>pole udělalo z „{1}“ „{0}“. Napište místo toho {2}</translation>
    </message>
    <message>
        <source>'{0}' can be read in two ways. Type {1} or {2} instead</source>
        <translation>„{0}“ se dá číst dvojím způsobem. Napište místo toho {1} nebo {2}</translation>
    </message>
    <message>
        <source>the field takes numbers, and '{}' is none</source>
        <translation>pole přijímá jen čísla a „{}“ číslo není</translation>
    </message>
    <message>
        <source>the field made '{0}' of '{1}'</source>
        <translation>pole udělalo z „{1}“ „{0}“</translation>
    </message>
    <message>
        <source>the field holds at most {0} characters, so '{1}' is left of '{2}'</source>
        <translation>do pole se vejde nejvýše {0} znaků, takže z „{2}“ zbylo „{1}“</translation>
    </message>
    <message>
        <source>the field holds at most {} characters, and the secret is longer</source>
        <translation>do pole se vejde nejvýše {} znaků a tajemství je delší</translation>
    </message>
    <message>
        <source>the field does not hold the secret that was typed</source>
        <translation>pole neobsahuje tajemství, které bylo napsáno</translation>
    </message>
    <message>
        <source>the list has no entry '{}'</source>
        <translation>seznam nemá položku „{}“</translation>
    </message>
    <message>
        <source>a number can't be divided by 0</source>
        <translation>číslo nelze dělit nulou</translation>
    </message>
    <message>
        <source>the list has no entry at this place</source>
        <translation>seznam nemá na tomto místě žádnou položku</translation>
    </message>
    <message>
        <source>a value that is needed here is empty</source>
        <translation>hodnota, která je zde potřeba, je prázdná</translation>
    </message>
    <message>
        <source>a text and a number can't be added. Write them as one text: Total: $total</source>
        <translation>text a číslo nelze sečíst. Zapište je jako jeden text: Celkem: $total</translation>
    </message>
    <message>
        <source>this recognition server sends no reports. Choose an e-mail account under "Delivery"</source>
        <translation>tento rozpoznávací server neodesílá reporty. Vyberte v poli „Doručení“ e-mailový účet</translation>
    </message>
    <message>
        <source>a value that is needed here has neither columns nor entries</source>
        <translation>hodnota, která je zde potřeba, nemá sloupce ani položky</translation>
    </message>
    <message>
        <source>a server gives no answer. Check the network, and the address of the server. {detail}</source>
        <translation>server neodpovídá. Zkontrolujte síť a adresu serveru. {detail}</translation>
    </message>
    <message>
        <source>the recognition server refuses your account. Check it under Settings &gt; Edit Configuration &gt; Tarvik. {detail}</source>
        <translation>rozpoznávací server odmítá váš účet. Zkontrolujte ho v Nastavení &gt; Upravit konfiguraci &gt; Tarvik. {detail}</translation>
    </message>
</context>
<context>
    <name>GetClipboardDesktopAction</name>
    <message>
        <source>Variable name is empty!</source>
        <translation>Název proměnné je prázdný!</translation>
    </message>
</context>
<context>
    <name>GetClipboardRDPAction</name>
    <message>
        <source>Variable name is empty!</source>
        <translation>Název proměnné je prázdný!</translation>
    </message>
</context>
<context>
    <name>InputFormAction</name>
    <message>
        <source>There are no values to ask for.</source>
        <translation>Nejsou zadány žádné hodnoty, na které se má formulář zeptat.</translation>
    </message>
</context>
<context>
    <name>LoadCSVFileAction</name>
    <message>
        <source>File</source>
        <translation>Soubor</translation>
    </message>
    <message>
        <source>Variable</source>
        <translation>Proměnná</translation>
    </message>
    <message>
        <source>File path is empty!</source>
        <translation>Cesta k souboru je prázdná!</translation>
    </message>
    <message>
        <source>Variable name is empty!</source>
        <translation>Název proměnné je prázdný!</translation>
    </message>
</context>
<context>
    <name>MailAccount</name>
    <message>
        <source>The vault has no account that reads e-mails. Add one there.</source>
        <translation>V trezoru není účet, který čte e-maily. Přidejte ho tam.</translation>
    </message>
    <message>
        <source>The vault has no account that sends e-mails. Add one there.</source>
        <translation>V trezoru není účet, který odesílá e-maily. Přidejte ho tam.</translation>
    </message>
    <message>
        <source>The vault has no account "{}" that reads e-mails.</source>
        <translation>V trezoru není účet „{}“, který čte e-maily.</translation>
    </message>
    <message>
        <source>The vault has no account "{}" that sends e-mails.</source>
        <translation>V trezoru není účet „{}“, který odesílá e-maily.</translation>
    </message>
    <message>
        <source>Choose the e-mail account that sends the report.</source>
        <translation>Vyberte e-mailový účet, který report odešle.</translation>
    </message>
</context>
<context>
    <name>MissingSecrets</name>
    <message>
        <source>The hidden text in &quot;{}&quot; is not on this machine. Type it again, or import the vault of the machine that has it.</source>
        <translation>Skrytý text v poli „{}“ na tomto počítači chybí. Zadejte ho znovu, nebo importujte trezor počítače, který ho má.</translation>
    </message>
    <message>
        <source>The secret &quot;{}&quot; is not on this machine. Add it to the vault.</source>
        <translation>Tajemství „{}“ na tomto počítači chybí. Přidejte ho do trezoru.</translation>
    </message>
</context>
<context>
    <name>SecretsOfRunDialog</name>
    <message>
        <source>An e-mail account: add it in the vault.</source>
        <translation>E-mailový účet: přidejte ho v trezoru.</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Zrušit</translation>
    </message>
    <message>
        <source>Open the vault</source>
        <translation>Otevřít trezor</translation>
    </message>
    <message>
        <source>Run</source>
        <translation>Spustit</translation>
    </message>
    <message>
        <source>Secrets for this run</source>
        <translation>Tajemství pro tento běh</translation>
    </message>
    <message>
        <source>The run needs secrets that are not on this machine. Type them here; the vault keeps them. Or open the vault and import them from a file.</source>
        <translation>Běh potřebuje tajemství, která na tomto počítači chybí. Zadejte je zde; trezor je uchová. Nebo otevřete trezor a importujte je ze souboru.</translation>
    </message>
</context>
<context>
    <name>StartProcessDesktopAction</name>
    <message>
        <source>Command is empty!</source>
        <translation>Příkaz je prázdný!</translation>
    </message>
</context>
<context>
    <name>StartProcessRDPAction</name>
    <message>
        <source>Command is empty!</source>
        <translation>Příkaz je prázdný!</translation>
    </message>
</context>
<context>
    <name>_FontSizeWidget</name>
    <message>
        <source>Font Size:</source>
        <translation>Velikost písma:</translation>
    </message>
</context>
<context>
    <name>_ThemeWidget</name>
    <message>
        <source>Theme:</source>
        <translation>Vzhled:</translation>
    </message>
</context>
<context>
    <name>AboutDialog</name>
    <message>
        <source>0.0.0 (build 0)</source>
        <translation>0.0.0 (build 0)</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Tool for automation of repetitive pc tasks.&lt;/p&gt;&lt;p&gt;&lt;a href="{web_site}"&gt;&lt;span style=" text-decoration: underline; color:#1d99f3;"&gt;{web_site}&lt;/span&gt;&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;Nástroj pro automatizaci opakujících se úkolů na počítači.&lt;/p&gt;&lt;p&gt;&lt;a href="{web_site}"&gt;&lt;span style=" text-decoration: underline; color:#1d99f3;"&gt;{web_site}&lt;/span&gt;&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>About Tarvik Editor</source>
        <translation>O Tarvik Editoru</translation>
    </message>
    <message>
        <source>Editor</source>
        <translation>Editor</translation>
    </message>
    <message>
        <source>© 2025–2026 Tarvik
All rights reserved.</source>
        <translation>© 2025–2026 Tarvik
Všechna práva vyhrazena.</translation>
    </message>
    <message>
        <source>© 2025–{current_year} Tarvik
All rights reserved.</source>
        <translation>© 2025–{current_year} Tarvik
Všechna práva vyhrazena.</translation>
    </message>
</context>
<context>
    <name>action_menu</name>
    <message>
        <source>AI</source>
        <translation>AI</translation>
    </message>
    <message>
        <source>Email</source>
        <translation>Email</translation>
    </message>
    <message>
        <source>Excel</source>
        <translation>Excel</translation>
    </message>
    <message>
        <source>Files</source>
        <translation>Soubory</translation>
    </message>
    <message>
        <source>Flow Control</source>
        <translation>Řízení toku</translation>
    </message>
    <message>
        <source>Keyboard</source>
        <translation>Klávesnice</translation>
    </message>
    <message>
        <source>Loop</source>
        <translation>Opakování</translation>
    </message>
    <message>
        <source>Mouse</source>
        <translation>Myš</translation>
    </message>
    <message>
        <source>Notification</source>
        <translation>Notifikace</translation>
    </message>
    <message>
        <source>PDF</source>
        <translation>PDF</translation>
    </message>
    <message>
        <source>Project</source>
        <translation>Projekt</translation>
    </message>
    <message>
        <source>RDP</source>
        <translation>RDP</translation>
    </message>
    <message>
        <source>Screen</source>
        <translation>Obrazovka</translation>
    </message>
    <message>
        <source>Start Process</source>
        <translation>Spustit proces</translation>
    </message>
    <message>
        <source>Tools</source>
        <translation>Nástroje</translation>
    </message>
    <message>
        <source>Wait</source>
        <translation>Čekání</translation>
    </message>
</context>
<context>
    <name>action_name</name>
    <message>
        <source>AI Read</source>
        <translation>Číst pomocí AI</translation>
    </message>
    <message>
        <source>Add Image</source>
        <translation>Přidat obrázek</translation>
    </message>
    <message>
        <source>Add Mask</source>
        <translation>Přidat masku</translation>
    </message>
    <message>
        <source>Add Message</source>
        <translation>Přidat zprávu</translation>
    </message>
    <message>
        <source>Assert</source>
        <translation>Kontrolní výraz</translation>
    </message>
    <message>
        <source>Block</source>
        <translation>Blok</translation>
    </message>
    <message>
        <source>Clear</source>
        <translation>Vymazat</translation>
    </message>
    <message>
        <source>Click</source>
        <translation>Klik</translation>
    </message>
    <message>
        <source>Clipboard Get</source>
        <translation>Získat ze schránky</translation>
    </message>
    <message>
        <source>Clipboard Set</source>
        <translation>Uložit do schránky</translation>
    </message>
    <message>
        <source>Close All Windows</source>
        <translation>Zavřít všechna okna</translation>
    </message>
    <message>
        <source>Comment</source>
        <translation>Komentář</translation>
    </message>
    <message>
        <source>Condition</source>
        <translation>Podmínka</translation>
    </message>
    <message>
        <source>Constant</source>
        <translation>Konstanta</translation>
    </message>
    <message>
        <source>Copy Email</source>
        <translation>Kopírovat email</translation>
    </message>
    <message>
        <source>Copy File</source>
        <translation>Kopírovat soubor</translation>
    </message>
    <message>
        <source>Create Client (deprecated)</source>
        <translation>Vytvořit klienta (zastaralé)</translation>
    </message>
    <message>
        <source>Create Directory</source>
        <translation>Vytvořit složku</translation>
    </message>
    <message>
        <source>Create variable</source>
        <translation>Vytvořit proměnnou</translation>
    </message>
    <message>
        <source>Cursor</source>
        <translation>Kurzor</translation>
    </message>
    <message>
        <source>Delete Email</source>
        <translation>Smazat email</translation>
    </message>
    <message>
        <source>Delete Email (deprecated)</source>
        <translation>Smazat email (zastaralé)</translation>
    </message>
    <message>
        <source>Double click</source>
        <translation>Dvojklik</translation>
    </message>
    <message>
        <source>Drag &amp; Drop</source>
        <translation>Přetažení</translation>
    </message>
    <message>
        <source>Execute SQL</source>
        <translation>Provést SQL</translation>
    </message>
    <message>
        <source>Exit</source>
        <translation>Ukončit</translation>
    </message>
    <message>
        <source>Extract PDF custom</source>
        <translation>Vlastní vytěžení PDF</translation>
    </message>
    <message>
        <source>Forward Email</source>
        <translation>Přeposlat email</translation>
    </message>
    <message>
        <source>Get</source>
        <translation>Přečíst</translation>
    </message>
    <message>
        <source>Get File From Remote Machine</source>
        <translation>Získat soubor ze vzdáleného počítače</translation>
    </message>
    <message>
        <source>Import Scenario</source>
        <translation>Importovat scénář</translation>
    </message>
    <message>
        <source>Input Form</source>
        <translation>Vstupní formulář</translation>
    </message>
    <message>
        <source>Invalid Action</source>
        <translation>Neplatná akce</translation>
    </message>
    <message>
        <source>Key Shortcut</source>
        <translation>Klávesová zkratka</translation>
    </message>
    <message>
        <source>Load CSV File</source>
        <translation>Načíst soubor CSV</translation>
    </message>
    <message>
        <source>Mark Email Seen / Unseen</source>
        <translation>Označit email jako přečtený / nepřečtený</translation>
    </message>
    <message>
        <source>Move</source>
        <translation>Přesunout myš</translation>
    </message>
    <message>
        <source>Move Email</source>
        <translation>Přesunout email</translation>
    </message>
    <message>
        <source>Move Email (deprecated)</source>
        <translation>Přesunout email (zastaralé)</translation>
    </message>
    <message>
        <source>Move File</source>
        <translation>Přesunout soubor</translation>
    </message>
    <message>
        <source>Open Folder</source>
        <translation>Otevřít složku</translation>
    </message>
    <message>
        <source>Open URL</source>
        <translation>Otevřít URL</translation>
    </message>
    <message>
        <source>Process Invoice</source>
        <translation>Zpracovat fakturu</translation>
    </message>
    <message>
        <source>Prompt Actions</source>
        <translation>Akce příkazu</translation>
    </message>
    <message>
        <source>Python Code</source>
        <translation>Python kód</translation>
    </message>
    <message>
        <source>Read Emails</source>
        <translation>Číst emaily</translation>
    </message>
    <message>
        <source>Read Emails (deprecated)</source>
        <translation>Číst emaily (zastaralé)</translation>
    </message>
    <message>
        <source>Remove File</source>
        <translation>Odstranit soubor</translation>
    </message>
    <message>
        <source>Remove Masks</source>
        <translation>Odstranit masky</translation>
    </message>
    <message>
        <source>Remove Working Area</source>
        <translation>Odstranit pracovní oblast</translation>
    </message>
    <message>
        <source>Repeat for each item in</source>
        <translation>Opakovat pro každý prvek z</translation>
    </message>
    <message>
        <source>Repeat while</source>
        <translation>Opakovat dokud</translation>
    </message>
    <message>
        <source>Repeat x times</source>
        <translation>Opakovat x-krát</translation>
    </message>
    <message>
        <source>Right click</source>
        <translation>Pravý klik</translation>
    </message>
    <message>
        <source>Scroll</source>
        <translation>Posouvat</translation>
    </message>
    <message>
        <source>Scroll Until</source>
        <translation>Posouvat dokud</translation>
    </message>
    <message>
        <source>Section</source>
        <translation>Sekce</translation>
    </message>
    <message>
        <source>Send As Email</source>
        <translation>Odeslat jako email</translation>
    </message>
    <message>
        <source>Send Email</source>
        <translation>Odeslat email</translation>
    </message>
    <message>
        <source>Send Email (deprecated)</source>
        <translation>Odeslat email (zastaralé)</translation>
    </message>
    <message>
        <source>Send Slack Message</source>
        <translation>Odeslat zprávu na Slack</translation>
    </message>
    <message>
        <source>Send Teams Message</source>
        <translation>Odeslat zprávu do Teams</translation>
    </message>
    <message>
        <source>Set Working Area</source>
        <translation>Nastavit pracovní oblast</translation>
    </message>
    <message>
        <source>Skip to the next iteration</source>
        <translation>Přeskočit na další průchod</translation>
    </message>
    <message>
        <source>Sleep</source>
        <translation>Pauza</translation>
    </message>
    <message>
        <source>Stop the loop</source>
        <translation>Ukončit cyklus</translation>
    </message>
    <message>
        <source>Tarvik PDF Reader</source>
        <translation>Tarvik PDF Reader</translation>
    </message>
    <message>
        <source>Transfer File To Remote Machine</source>
        <translation>Přenést soubor na vzdálený počítač</translation>
    </message>
    <message>
        <source>Type Text</source>
        <translation>Napsat text</translation>
    </message>
    <message>
        <source>Wait For</source>
        <translation>Počkat na</translation>
    </message>
    <message>
        <source>Wait Until Disappear</source>
        <translation>Počkat na zmizení</translation>
    </message>
    <message>
        <source>[Desktop] Custom Command</source>
        <translation>[Desktop] Vlastní příkaz</translation>
    </message>
    <message>
        <source>[RDP] Clipboard Get</source>
        <translation>[RDP] Získat ze schránky</translation>
    </message>
    <message>
        <source>[RDP] Clipboard Set</source>
        <translation>[RDP] Uložit do schránky</translation>
    </message>
    <message>
        <source>[RDP] Custom Command</source>
        <translation>[RDP] Vlastní příkaz</translation>
    </message>
    <message>
        <source>[RDP] Open URL</source>
        <translation>[RDP] Otevřít URL</translation>
    </message>
    <message>
        <source>🔴 False</source>
        <translation>🔴 Nepravda</translation>
    </message>
    <message>
        <source>🟢 True</source>
        <translation>🟢 Pravda</translation>
    </message>
</context>
<context>
    <name>ActionEditPage</name>
    <message>
        <source>Cancel</source>
        <translation>Zrušit</translation>
    </message>
    <message>
        <source>Save</source>
        <translation>Uložit</translation>
    </message>
    <message>
        <source>Save and Execute</source>
        <translation>Uložit a spustit</translation>
    </message>
    <message>
        <source>Show additional settings</source>
        <translation>Zobrazit pokročilá nastavení</translation>
    </message>
</context>
<context>
    <name>ActionEditWizard</name>
    <message>
        <source>Close without saving?</source>
        <translation>Zavřít bez uložení?</translation>
    </message>
    <message>
        <source>What you have changed here would be lost.</source>
        <translation>Co jste zde změnili, by se ztratilo.</translation>
    </message>
    <message>
        <source>Create {} action</source>
        <translation>Vytvořit akci „{}“</translation>
    </message>
    <message>
        <source>Edit {} action</source>
        <translation>Upravit akci „{}“</translation>
    </message>
    <message>
        <source>Finding the element on the screen...</source>
        <translation>Hledá se prvek na obrazovce...</translation>
    </message>
    <message>
        <source>The element wasn't found again. Choose what to look for.</source>
        <translation>Prvek se nepodařilo znovu najít. Zvolte, co se má hledat.</translation>
    </message>
</context>
<context>
    <name>ActionContext</name>
    <message>
        <source>The robot doesn't see what is behind the editor's windows. If it is there, move them away or make them smaller.</source>
        <translation>Robot nevidí, co je za okny editoru. Pokud je to tam, odsuňte je nebo zmenšete.</translation>
    </message>
    <message>
        <source>Choose a search object first. It says what to look for on the screen.</source>
        <translation>Nejprve vyberte hledaný objekt. Určuje, co se má na obrazovce hledat.</translation>
    </message>
</context>
<context>
    <name>ActionSearchWidget</name>
    <message>
        <source>Form</source>
        <translation>Formulář</translation>
    </message>
    <message>
        <source>Search actions...</source>
        <translation>Hledat akce...</translation>
    </message>
</context>
<context>
    <name>ActionsMenu</name>
    <message>
        <source>No action found</source>
        <translation>Žádná akce nenalezena</translation>
    </message>
</context>
<context>
    <name>AddImageToPDFAction</name>
    <message>
        <source>Image</source>
        <translation>Obrázek</translation>
    </message>
    <message>
        <source>Image file path is required</source>
        <translation>Chybí cesta k souboru s obrázkem</translation>
    </message>
    <message>
        <source>Input PDF file path is required</source>
        <translation>Chybí cesta ke vstupnímu souboru PDF</translation>
    </message>
    <message>
        <source>Output PDF file path is required</source>
        <translation>Chybí cesta k výstupnímu souboru PDF</translation>
    </message>
</context>
<context>
    <name>AddMaskAction</name>
    <message>
        <source>Add Mask</source>
        <translation>Přidat masku</translation>
    </message>
    <message>
        <source>With Mask</source>
        <translation>S maskou</translation>
    </message>
</context>
<context>
    <name>AIHistorySelector</name>
    <message>
        <source>...</source>
        <translation>...</translation>
    </message>
    <message>
        <source>Clear all history</source>
        <translation>Vymazat celou historii</translation>
    </message>
    <message>
        <source>Delete selected history item</source>
        <translation>Smazat vybranou položku historie</translation>
    </message>
    <message>
        <source>Recent Prompts...</source>
        <translation>Nedávné příkazy...</translation>
    </message>
</context>
<context>
    <name>AIPromptWidget</name>
    <message>
        <source>Accept</source>
        <translation>Přijmout</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Zrušit</translation>
    </message>
    <message>
        <source>Ctrl+Enter</source>
        <translation>Ctrl+Enter</translation>
    </message>
    <message>
        <source>Error: {}</source>
        <translation>Chyba: {}</translation>
    </message>
    <message>
        <source>Generate</source>
        <translation>Generovat</translation>
    </message>
    <message>
        <source>Generate a new prompt based on the modified actions</source>
        <translation>Vygenerovat nový příkaz na základě upravených akcí</translation>
    </message>
    <message>
        <source>Generated actions were manually modified in the tree.</source>
        <translation>Vygenerované akce byly ručně upraveny ve stromu.</translation>
    </message>
    <message>
        <source>Generation failed: {}</source>
        <translation>Generování selhalo: {}</translation>
    </message>
    <message>
        <source>Note: {}</source>
        <translation>Poznámka: {}</translation>
    </message>
    <message>
        <source>Regenerate Prompt</source>
        <translation>Regenerovat příkaz</translation>
    </message>
    <message>
        <source>Regeneration failed: {}</source>
        <translation>Regenerování selhalo: {}</translation>
    </message>
    <message>
        <source>No robot is connected. Click "Connect" first, then you can use AI.</source>
        <translation>Žádný robot není připojen. Nejprve klikněte na „Připojit“, pak můžete používat AI.</translation>
    </message>
    <message>
        <source>Successfully generated {count} action(s).</source>
        <translation>Úspěšně vygenerováno {count} akcí.</translation>
    </message>
    <message>
        <source>The answer is empty.</source>
        <translation>Odpověď je prázdná.</translation>
    </message>
</context>
<context>
    <name>AIResultPreview</name>
    <message>
        <source>Generated actions:</source>
        <translation>Vygenerované akce:</translation>
    </message>
</context>
<context>
    <name>AssignAction</name>
    <message>
        <source>Set</source>
        <translation>Nastav</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Na</translation>
    </message>
</context>
<context>
    <name>BaseDateFormatWidget</name>
    <message>
        <source>Full - based on country</source>
        <translation>Plné - podle země</translation>
    </message>
    <message>
        <source>Long - based on country</source>
        <translation>Dlouhé - podle země</translation>
    </message>
    <message>
        <source>Medium - based on country</source>
        <translation>Střední - podle země</translation>
    </message>
    <message>
        <source>Short - based on country</source>
        <translation>Krátké - podle země</translation>
    </message>
</context>
<context>
    <name>BasePositionalElementValue</name>
    <message>
        <source>above</source>
        <translation>nad</translation>
    </message>
    <message>
        <source>below</source>
        <translation>pod</translation>
    </message>
    <message>
        <source>on the left of</source>
        <translation>nalevo od</translation>
    </message>
    <message>
        <source>on the right of</source>
        <translation>napravo od</translation>
    </message>
</context>
<context>
    <name>CarouselWidget</name>
    <message>
        <source>100%</source>
        <translation>100%</translation>
    </message>
    <message>
        <source>Drag to scrub screenshots. Red dot = error, orange dot = warning — click 'Go to Error' to jump there.</source>
        <translation>Přetažením procházejte snímky obrazovky. Červená tečka = chyba, oranžová tečka = varování — kliknutím na „Přejít na chybu“ přejdete na dané místo.</translation>
    </message>
    <message>
        <source>Fit Window</source>
        <translation>Přizpůsobit oknu</translation>
    </message>
    <message>
        <source>Fit image to window</source>
        <translation>Přizpůsobit obrázek oknu</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formulář</translation>
    </message>
    <message>
        <source>Generate Images</source>
        <translation>Generovat obrázky</translation>
    </message>
    <message>
        <source>Generating images…</source>
        <translation>Generování obrázků…</translation>
    </message>
    <message>
        <source>Go to Error</source>
        <translation>Přejít na chybu</translation>
    </message>
    <message>
        <source>Go to error screenshot</source>
        <translation>Přejít na snímek obrazovky s chybou</translation>
    </message>
    <message>
        <source>Next frame</source>
        <translation>Další snímek</translation>
    </message>
    <message>
        <source>Play through screenshots</source>
        <translation>Přehrát snímky obrazovky</translation>
    </message>
    <message>
        <source>Playback interval between frames</source>
        <translation>Interval přehrávání mezi snímky</translation>
    </message>
    <message>
        <source>Previous frame</source>
        <translation>Předchozí snímek</translation>
    </message>
    <message>
        <source>Regenerate annotated screenshots from raw metadata</source>
        <translation>Znovu vygenerovat anotované snímky obrazovky z původních metadat</translation>
    </message>
    <message>
        <source>Reset to actual size (100%)</source>
        <translation>Obnovit skutečnou velikost (100%)</translation>
    </message>
    <message>
        <source>Speed:</source>
        <translation>Rychlost:</translation>
    </message>
    <message>
        <source>Stop playback</source>
        <translation>Zastavit přehrávání</translation>
    </message>
    <message>
        <source>Zoom In</source>
        <translation>Přiblížit</translation>
    </message>
    <message>
        <source>Zoom Out</source>
        <translation>Oddálit</translation>
    </message>
</context>
<context>
    <name>ClickAction</name>
    <message>
        <source>Modifiers</source>
        <translation>Přídavné klávesy</translation>
    </message>
    <message>
        <source>On</source>
        <translation>Na</translation>
    </message>
</context>
<context>
    <name>CodeSuggestionPopup</name>
    <message>
        <source>Constants</source>
        <translation>Konstanty</translation>
    </message>
    <message>
        <source>Date &amp; Time</source>
        <translation>Datum a čas</translation>
    </message>
    <message>
        <source>General</source>
        <translation>Obecné</translation>
    </message>
    <message>
        <source>Math</source>
        <translation>Matematika</translation>
    </message>
    <message>
        <source>Operators</source>
        <translation>Operátory</translation>
    </message>
    <message>
        <source>Text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Variables</source>
        <translation>Proměnné</translation>
    </message>
</context>
<context>
    <name>CollapsableGroupBox</name>
    <message>
        <source>Enable</source>
        <translation>Povolit</translation>
    </message>
</context>
<context>
    <name>CommandsTreeView</name>
    <message>
        <source>AI Prompt...</source>
        <translation>AI prompt...</translation>
    </message>
    <message>
        <source>Copy</source>
        <translation>Kopírovat</translation>
    </message>
    <message>
        <source>Copy as Python</source>
        <translation>Zkopírovat jako python</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Smazat</translation>
    </message>
    <message>
        <source>Delete action</source>
        <translation>Smazat akci</translation>
    </message>
    <message>
        <source>Duplicate</source>
        <translation>Duplikovat</translation>
    </message>
    <message>
        <source>Edit</source>
        <translation>Upravit</translation>
    </message>
    <message>
        <source>Move cursor above</source>
        <translation>Posunout kurzor nad</translation>
    </message>
    <message>
        <source>Move cursor below</source>
        <translation>Posunout kurzor pod</translation>
    </message>
    <message>
        <source>Move cursor inside</source>
        <translation>Posunout kurzor dovnitř</translation>
    </message>
    <message>
        <source>One or more selected actions are not deletable.</source>
        <translation>Jednu nebo více označených akci nelze smazat.</translation>
    </message>
    <message>
        <source>Paste</source>
        <translation>Vložit</translation>
    </message>
    <message>
        <source>Reload</source>
        <translation>Obnovit</translation>
    </message>
    <message>
        <source>Reset cursor</source>
        <translation>Resetovat kurzor</translation>
    </message>
    <message>
        <source>Run</source>
        <translation>Spustit</translation>
    </message>
    <message>
        <source>Run to end</source>
        <translation>Spustit do konce</translation>
    </message>
    <message>
        <source>Run to end of block</source>
        <translation>Spustit do konce bloku</translation>
    </message>
    <message>
        <source>Set State</source>
        <translation>Nastavit status</translation>
    </message>
    <message>
        <source>This scenario has no commands yet.

Begin with "Add". Or click "Teach robot" and right-click an element on its screen.</source>
        <translation>Tento scénář zatím nemá žádné příkazy.

Začněte tlačítkem „Přidat“. Nebo klikněte na „Učit robota“ a potom pravým tlačítkem na prvek na jeho obrazovce.</translation>
    </message>
    <message>
        <source>Imported block</source>
        <translation>Importovaný blok</translation>
    </message>
    <message>
        <source>This block comes from the project {}. Open that project to change it there; this one then follows.</source>
        <translation>Tento blok pochází z projektu {}. Chcete-li ho změnit, otevřete onen projekt; tento se pak přizpůsobí.</translation>
    </message>
</context>
<context>
    <name>CommandsWidget</name>
    <message>
        <source>Add</source>
        <translation>Přidat</translation>
    </message>
    <message>
        <source>Add command</source>
        <translation>Přidat příkaz</translation>
    </message>
    <message>
        <source>Execute all commands</source>
        <translation>Spustit všechny příkazy</translation>
    </message>
    <message>
        <source>Force Stop</source>
        <translation>Vynutit zastavení</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formulář</translation>
    </message>
    <message>
        <source>Run all</source>
        <translation>Spustit vše</translation>
    </message>
    <message>
        <source>Search</source>
        <translation>Hledat</translation>
    </message>
    <message>
        <source>Search commands...</source>
        <translation>Hledat příkazy...</translation>
    </message>
    <message>
        <source>Settings</source>
        <translation>Nastavení</translation>
    </message>
    <message>
        <source>Stop</source>
        <translation>Zastavit</translation>
    </message>
    <message>
        <source>Stop execution</source>
        <translation>Zastavit běh</translation>
    </message>
    <message>
        <source>Toggle search</source>
        <translation>Přepnout vyhledávání</translation>
    </message>
</context>
<context>
    <name>common_log_widgets</name>
    <message>
        <source>Open Folder</source>
        <translation>Otevřít složku</translation>
    </message>
</context>
<context>
    <name>configuration_editor_dialog</name>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:12pt; font-weight:700;"&gt;Tarvik configuration&lt;/span&gt;&lt;span style=" font-weight:700;"&gt;&lt;br/&gt;&lt;/span&gt;visit &lt;a href="{documentation}"&gt;&lt;span style=" text-decoration: underline; color:#308cc6;"&gt;Docs&lt;/span&gt;&lt;/a&gt; for more information&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:12pt; font-weight:700;"&gt;Tarvik konfigurace&lt;/span&gt;&lt;span style=" font-weight:700;"&gt;&lt;br/&gt;&lt;/span&gt;více informací najdete v &lt;a href="{documentation}"&gt;&lt;span style=" text-decoration: underline; color:#308cc6;"&gt;Dokumentaci&lt;/span&gt;&lt;/a&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>API Key</source>
        <translation>API klíč</translation>
    </message>
    <message>
        <source>API URL</source>
        <translation>Adresa api</translation>
    </message>
    <message>
        <source>CRITICAL</source>
        <translation>CRITICAL</translation>
    </message>
    <message>
        <source>Chromedriver Path</source>
        <translation>Cesta k chromedriveru</translation>
    </message>
    <message>
        <source>Client ID</source>
        <translation>ID klienta</translation>
    </message>
    <message>
        <source>Credentials</source>
        <translation>Přihlašovací údaje</translation>
    </message>
    <message>
        <source>DEBUG</source>
        <translation>DEBUG</translation>
    </message>
    <message>
        <source>ERROR</source>
        <translation>ERROR</translation>
    </message>
    <message>
        <source>Edit configuration</source>
        <translation>Upravit konfiguraci</translation>
    </message>
    <message>
        <source>Enable Cache</source>
        <translation>Povolit mezipaměť</translation>
    </message>
    <message>
        <source>INFO</source>
        <translation>INFO</translation>
    </message>
    <message>
        <source>Logging Level</source>
        <translation>Úroveň logování</translation>
    </message>
    <message>
        <source>Max cache</source>
        <translation>Max. mezipaměť</translation>
    </message>
    <message>
        <source>Other</source>
        <translation>Ostatní</translation>
    </message>
    <message>
        <source>Test Credentials</source>
        <translation>Otestovat přihlášení</translation>
    </message>
    <message>
        <source>Vision Server</source>
        <translation>Rozpoznávací server</translation>
    </message>
    <message>
        <source>WARNING</source>
        <translation>WARNING</translation>
    </message>
</context>
<context>
    <name>ConstantAction</name>
    <message>
        <source>Set</source>
        <translation>Nastav</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Na</translation>
    </message>
</context>
<context>
    <name>CopyEmail</name>
    <message>
        <source>Account</source>
        <translation>Účet</translation>
    </message>
    <message>
        <source>Destination</source>
        <translation>Cíl</translation>
    </message>
    <message>
        <source>Destination Folder cannot be empty</source>
        <translation>Cílová složka nesmí být prázdná</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Proměnná s emailovou zprávou nesmí být prázdná</translation>
    </message>
</context>
<context>
    <name>CopyFileAction</name>
    <message>
        <source>Dest</source>
        <translation>Cíl</translation>
    </message>
    <message>
        <source>Source</source>
        <translation>Zdroj</translation>
    </message>
</context>
<context>
    <name>CreateDirectoryAction</name>
    <message>
        <source>Dir</source>
        <translation>Složka</translation>
    </message>
</context>
<context>
    <name>CreateEmailClientAction</name>
    <message>
        <source>Client</source>
        <translation>Klient</translation>
    </message>
    <message>
        <source>Variable name cannot be empty</source>
        <translation>Název proměnné nesmí být prázdný</translation>
    </message>
</context>
<context>
    <name>CreateRobotDialog</name>
    <message>
        <source>Trust this certificate</source>
        <translation>Důvěřovat tomuto certifikátu</translation>
    </message>
    <message>
        <source>Are you sure you want to delete profile {}?</source>
        <translation>Opravdu chcete smazat profil {}?</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Zrušit</translation>
    </message>
    <message>
        <source>Choose a display</source>
        <translation>Vyberte obrazovku</translation>
    </message>
    <message>
        <source>Connect</source>
        <translation>Připojit</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Smazat</translation>
    </message>
    <message>
        <source>Delete profile</source>
        <translation>Smazat profil</translation>
    </message>
    <message>
        <source>Desktop</source>
        <translation>Lokální PC</translation>
    </message>
    <message>
        <source>Duplicate</source>
        <translation>Duplikovat</translation>
    </message>
    <message>
        <source>Input gateway password</source>
        <translation>Zadejte heslo brány</translation>
    </message>
    <message>
        <source>Input password</source>
        <translation>Zadejte heslo</translation>
    </message>
    <message>
        <source>Name cannot be empty</source>
        <translation>Název nesmí být prázdný</translation>
    </message>
    <message>
        <source>Password:</source>
        <translation>Heslo:</translation>
    </message>
    <message>
        <source>Profile '{}' already exists. Do you want to overwrite it?</source>
        <translation>Profil ‚{}‘ již existuje. Chcete ho přepsat?</translation>
    </message>
    <message>
        <source>Profile already exists</source>
        <translation>Profil již existuje</translation>
    </message>
    <message>
        <source>RDP</source>
        <translation>RDP</translation>
    </message>
    <message>
        <source>Save Profile</source>
        <translation>Uložit profil</translation>
    </message>
    <message>
        <source>Save with password</source>
        <translation>Uložit s heslem</translation>
    </message>
    <message>
        <source>Save without password</source>
        <translation>Uložit bez hesla</translation>
    </message>
    <message>
        <source>Type in the address of the remote computer</source>
        <translation>Zadejte adresu vzdáleného počítače</translation>
    </message>
    <message>
        <source>Web</source>
        <translation>Web</translation>
    </message>
</context>
<context>
    <name>CreateRobotDialogWProfiles</name>
    <message>
        <source>...</source>
        <translation>...</translation>
    </message>
    <message>
        <source>Additional settings which are provided to chromedriver</source>
        <translation>Další nastavení pro chromedriver</translation>
    </message>
    <message>
        <source>Address</source>
        <translation>Adresa</translation>
    </message>
    <message>
        <source>Address*</source>
        <translation>Adresa*</translation>
    </message>
    <message>
        <source>Chrome Settings</source>
        <translation>Nastavení chromu</translation>
    </message>
    <message>
        <source>Connection File</source>
        <translation>RDP soubor</translation>
    </message>
    <message>
        <source>Default</source>
        <translation>Výchozí</translation>
    </message>
    <message>
        <source>Display ID</source>
        <translation>Číslo monitoru</translation>
    </message>
    <message>
        <source>Domain</source>
        <translation>Doména</translation>
    </message>
    <message>
        <source>Domain*</source>
        <translation>Doména*</translation>
    </message>
    <message>
        <source>Driver Path</source>
        <translation>Cesta k chromedriveru</translation>
    </message>
    <message>
        <source>Enable autoreconnect</source>
        <translation>Povolit znovupřipojení</translation>
    </message>
    <message>
        <source>Enable unicode keyboard</source>
        <translation>Povolit unicode klávesnici</translation>
    </message>
    <message>
        <source>Extra options</source>
        <translation>Extra přepínače</translation>
    </message>
    <message>
        <source>Gateway</source>
        <translation>Brána</translation>
    </message>
    <message>
        <source>Name</source>
        <translation>Název</translation>
    </message>
    <message>
        <source>Open Environment</source>
        <translation>Otevřít prostředí</translation>
    </message>
    <message>
        <source>Password</source>
        <translation>Heslo</translation>
    </message>
    <message>
        <source>Password*</source>
        <translation>Heslo*</translation>
    </message>
    <message>
        <source>Path</source>
        <translation>Cesta</translation>
    </message>
    <message>
        <source>Path to chromedriver executable</source>
        <translation>Cesta ke spustitelnému souboru chromedriver</translation>
    </message>
    <message>
        <source>Port</source>
        <translation>Port</translation>
    </message>
    <message>
        <source>Profile Name</source>
        <translation>Název profilu</translation>
    </message>
    <message>
        <source>Robot Settings</source>
        <translation>Nastavení robota</translation>
    </message>
    <message>
        <source>Robot type:</source>
        <translation>Typ robota:</translation>
    </message>
    <message>
        <source>Shared Folder</source>
        <translation>Sdílená složka</translation>
    </message>
    <message>
        <source>Username</source>
        <translation>Uživatelské jméno</translation>
    </message>
    <message>
        <source>Username*</source>
        <translation>Uživatelské jméno*</translation>
    </message>
</context>
<context>
    <name>CsvDelimiterWidget</name>
    <message>
        <source>Auto-detect</source>
        <translation>Automaticky detekovat</translation>
    </message>
    <message>
        <source>Automatically detect line ending type</source>
        <translation>Automaticky detekovat znak konce řadku</translation>
    </message>
    <message>
        <source>Automatically detect the column separator</source>
        <translation>Automaticky rozpoznat oddělovač sloupců</translation>
    </message>
    <message>
        <source>Comma - Commonly used in EU locales</source>
        <translation>Desetinná čárka - Nejčastěji použivané na Evropském území</translation>
    </message>
    <message>
        <source>Comma - Most common CSV delimiter</source>
        <translation>Čárka - Nejčastěji používaný CSV oddělovač</translation>
    </message>
    <message>
        <source>Custom</source>
        <translation>Vlastní</translation>
    </message>
    <message>
        <source>Decimal point - Commonly used in US locales</source>
        <translation>Desetinná tečka - Nejčastejí používaná na území USA</translation>
    </message>
    <message>
        <source>Enter delimiter</source>
        <translation>Zvolte oddělovač</translation>
    </message>
    <message>
        <source>Pipe - When data contains commas</source>
        <translation>Svislá čára - Použití když data již obsahuje čárky</translation>
    </message>
    <message>
        <source>Semicolon - Common in European locales</source>
        <translation>Středník - Běžný v Evropském území</translation>
    </message>
    <message>
        <source>Space</source>
        <translation>Mezera</translation>
    </message>
    <message>
        <source>Space - Simple delimiter</source>
        <translation>Mezera - Jednoduchý oddělovač</translation>
    </message>
    <message>
        <source>Tab</source>
        <translation>Tab</translation>
    </message>
    <message>
        <source>Tab - Used for TSV files</source>
        <translation>Tab - Použití v TSV souborech</translation>
    </message>
    <message>
        <source>User specified delimiter</source>
        <translation>Uživatelem nastavený oddělovač</translation>
    </message>
</context>
<context>
    <name>CustomCommandMixin</name>
    <message>
        <source>Command</source>
        <translation>Příkaz</translation>
    </message>
</context>
<context>
    <name>DailyScheduleWidget</name>
    <message>
        <source>Every day at {:02d}:{:02d}.</source>
        <translation>Každý den v {:02d}:{:02d}.</translation>
    </message>
    <message>
        <source>Every {} days at {:02d}:{:02d}.</source>
        <translation>Každých {} dnů v {:02d}:{:02d}.</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Denně spouštění</translation>
    </message>
    <message>
        <source>Repeat every X days.</source>
        <translation>Opakovat každých X dnů.</translation>
    </message>
    <message>
        <source>Repeat every:</source>
        <translation>Opakovat každých:</translation>
    </message>
    <message>
        <source>Start time:</source>
        <translation>Čas spuštění:</translation>
    </message>
    <message>
        <source>Time to run the task.</source>
        <translation>Čas spuštění úkolu.</translation>
    </message>
    <message>
        <source>day(s)</source>
        <translation>dnů</translation>
    </message>
</context>
<context>
    <name>DateFormatWidget</name>
    <message>
        <source>Day of month</source>
        <translation>Den v měsíci</translation>
    </message>
    <message>
        <source>Day of week name, 1-3 E's - abbreviation, 4 E's full name</source>
        <translation>Název dne, 1-3 E - zkratka, 4 E - plný název</translation>
    </message>
    <message>
        <source>Day of week number</source>
        <translation>Čislo dnu v týdnu</translation>
    </message>
    <message>
        <source>Day of year</source>
        <translation>Den v roce</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formulář</translation>
    </message>
    <message>
        <source>Month, 1-2 M's - numerical, 3 M's - abbreviation, 4 M's - full name</source>
        <translation>Měsíc, 1-2 M - numerické, 3 M - zkratka, 4 M - celý název</translation>
    </message>
    <message>
        <source>Preview: </source>
        <translation>Ukázka: </translation>
    </message>
    <message>
        <source>Week of month</source>
        <translation>Týden v měsíci</translation>
    </message>
    <message>
        <source>Week of year</source>
        <translation>Týden v roce</translation>
    </message>
    <message>
        <source>Year</source>
        <translation>Rok</translation>
    </message>
</context>
<context>
    <name>DatetimeFormatWidget</name>
    <message>
        <source>Day of month</source>
        <translation>Den v měsíci</translation>
    </message>
    <message>
        <source>Day of week name, 1-3 E's - abbreviation, 4 E's full name</source>
        <translation>Název dne, 1-3 E - zkratka, 4 E - plný název</translation>
    </message>
    <message>
        <source>Day of week number</source>
        <translation>Čislo dnu v týdnu</translation>
    </message>
    <message>
        <source>Day of year</source>
        <translation>Den v roce</translation>
    </message>
    <message>
        <source>Hour [0-23]</source>
        <translation>Hodiny [0-23]</translation>
    </message>
    <message>
        <source>Hour [1-12]</source>
        <translation>Hodiny [1-12]</translation>
    </message>
    <message>
        <source>Minute, 1 or 2 for zero padding</source>
        <translation>Minuty, 1 nebo 2 znaky pro doplnění nulami</translation>
    </message>
    <message>
        <source>Month, 1-2 M's - numerical, 3 M's - abbreviation, 4 M's - full name</source>
        <translation>Měsíc, 1-2 M - numerické, 3 M - zkratka, 4 M - celý název</translation>
    </message>
    <message>
        <source>Second, 1 or 2 for zero padding</source>
        <translation>Sekundy, 1 nebo 2 znaky pro doplnění nulami</translation>
    </message>
    <message>
        <source>Week of month</source>
        <translation>Týden v měsíci</translation>
    </message>
    <message>
        <source>Week of year</source>
        <translation>Týden v roce</translation>
    </message>
    <message>
        <source>Year</source>
        <translation>Rok</translation>
    </message>
</context>
<context>
    <name>DecimalFormatWidget</name>
    <message>
        <source>'1' through '9' indicate rounding.</source>
        <translation>'1' až '9' označují zaokrouhlení.</translation>
    </message>
    <message>
        <source>Decimal separator</source>
        <translation>Desetinný oddělovač</translation>
    </message>
    <message>
        <source>Default</source>
        <translation>Výchozí</translation>
    </message>
    <message>
        <source>Digit</source>
        <translation>Číslo</translation>
    </message>
    <message>
        <source>Digit, zero shows as absent</source>
        <translation>Čislo, nula pokud chybí</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formulář</translation>
    </message>
    <message>
        <source>Minus sign</source>
        <translation>Znaménko mínus</translation>
    </message>
    <message>
        <source>Prefix positive exponents with localized plus sign</source>
        <translation>Předpona kladných exponentů s lokalizovaným znaménkem plus</translation>
    </message>
    <message>
        <source>Preview: </source>
        <translation>Ukázka: </translation>
    </message>
    <message>
        <source>Round to two decimals</source>
        <translation>Zaokrouhlit na dvě desetinná místa</translation>
    </message>
    <message>
        <source>Scientific</source>
        <translation>Vědecké</translation>
    </message>
    <message>
        <source>Separates mantissa and exponent in scientific notation</source>
        <translation>Odděluje mantisu a exponent ve vědecké notaci</translation>
    </message>
    <message>
        <source>Separates positive and negative subpatterns</source>
        <translation>Odděluje pozitivní a negativní formáty čísel</translation>
    </message>
    <message>
        <source>Significant digit</source>
        <translation>Platná číslice</translation>
    </message>
    <message>
        <source>Thousands grouping separator</source>
        <translation>Oddělovač tisiců</translation>
    </message>
    <message>
        <source>Thousands separator</source>
        <translation>Oddělovač tisiců</translation>
    </message>
</context>
<context>
    <name>DeleteEmail</name>
    <message>
        <source>Account</source>
        <translation>Účet</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Proměnná s emailovou zprávou nesmí být prázdná</translation>
    </message>
    <message>
        <source>Email UUID cannot be empty</source>
        <translation>UUID emailu nesmí být prázdné</translation>
    </message>
    <message>
        <source>Source</source>
        <translation>Zdroj</translation>
    </message>
    <message>
        <source>Source Folder cannot be empty</source>
        <translation>Zdrojová složka nesmí být prázdná</translation>
    </message>
</context>
<context>
    <name>DiagramViewWidget</name>
    <message>
        <source>100%</source>
        <translation>100%</translation>
    </message>
    <message>
        <source>Collapse All</source>
        <translation>Sbalit vše</translation>
    </message>
    <message>
        <source>Collapse All Sections</source>
        <translation>Sbalit všechny sekce</translation>
    </message>
    <message>
        <source>Diagram</source>
        <translation>Diagram</translation>
    </message>
    <message>
        <source>Expand All</source>
        <translation>Rozbalit vše</translation>
    </message>
    <message>
        <source>Expand All Sections</source>
        <translation>Rozbalit všechny sekce</translation>
    </message>
    <message>
        <source>Export Diagram to PNG</source>
        <translation>Exportovat diagram do PNG</translation>
    </message>
    <message>
        <source>Export to PNG</source>
        <translation>Exportovat do PNG</translation>
    </message>
    <message>
        <source>Fit Diagram to View</source>
        <translation>Přizpůsobit diagram zobrazení</translation>
    </message>
    <message>
        <source>Fit to View</source>
        <translation>Přizpůsobit zobrazení</translation>
    </message>
    <message>
        <source>Reset Zoom to 100%</source>
        <translation>Obnovit přiblížení na 100%</translation>
    </message>
    <message>
        <source>Zoom In</source>
        <translation>Přiblížit</translation>
    </message>
    <message>
        <source>Zoom Out</source>
        <translation>Oddálit</translation>
    </message>
</context>
<context>
    <name>DirectoryInputEdit</name>
    <message>
        <source>Browse for folder</source>
        <translation>Procházet složky</translation>
    </message>
    <message>
        <source>Select folder</source>
        <translation>Vybrat složku</translation>
    </message>
    <message>
        <source>Select folder (optional)</source>
        <translation>Vybrat složku (volitelné)</translation>
    </message>
</context>
<context>
    <name>DoubleClick</name>
    <message>
        <source>Modifiers</source>
        <translation>Přídavné klávesy</translation>
    </message>
    <message>
        <source>On</source>
        <translation>Na</translation>
    </message>
</context>
<context>
    <name>DragAction</name>
    <message>
        <source>From</source>
        <translation>Z</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Na</translation>
    </message>
</context>
<context>
    <name>EditConfigurationDialog</name>
    <message>
        <source>Please type in your credentials</source>
        <translation>Zadejte prosím své přihlašovací údaje</translation>
    </message>
    <message>
        <source>Warning</source>
        <translation>Varování</translation>
    </message>
    <message>
        <source>You have not set your API credentials. You cannot use Tarvik Editor without them. Do you want to exit?</source>
        <translation>Nejsou nastaveny Vaše přihlašovací údaje. Bez těchto údajů nemůžete používat Tarvik Editor. Opravdu chcete ukončit aplikaci?</translation>
    </message>
    <message>
        <source>You have unsaved changes. Do you want to exit?</source>
        <translation>Jsou detekovány neuložené změny. Opravdu chcete ukončit aplikaci?</translation>
    </message>
</context>
<context>
    <name>EditorRDPRobot</name>
    <message>
        <source>Nobody vouches for the certificate of this computer</source>
        <translation>Za certifikát tohoto počítače nikdo neručí</translation>
    </message>
    <message>
        <source>Certificate issue - try enabling 'Trust Server Certificate'</source>
        <translation>Problém s certifikátem - zkuste zapnout nastavení 'Věřit certifikátu serveru'</translation>
    </message>
    <message>
        <source>Connection refused - check if RDP is enabled</source>
        <translation>Připojení odmítnuto = zkontrolujte jestli je RDP povoleno</translation>
    </message>
    <message>
        <source>Connection timeout</source>
        <translation>Připojení vypršelo</translation>
    </message>
    <message>
        <source>Invalid credentials</source>
        <translation>Nesprávné přihlašovací údaje</translation>
    </message>
    <message>
        <source>Network error - check IP address and port</source>
        <translation>Chyba sítě - zkontrolujte ip adresu a port zařízení</translation>
    </message>
    <message>
        <source>Port 3389 is closed or blocked by firewall</source>
        <translation>Port 3389 je uzavřený, nebo blokovaný firewallem</translation>
    </message>
    <message>
        <source>Protocol error - incompatible version</source>
        <translation>Chyba protokolu - nekompatibilní verze</translation>
    </message>
    <message>
        <source>RDP connection failed:</source>
        <translation>Připojení RDP selhalo:</translation>
    </message>
    <message>
        <source>Target computer is unreachable</source>
        <translation>Cílový zařízení je nedosažitelné</translation>
    </message>
    <message>
        <source>Unknown error</source>
        <translation>Neznámá chyba</translation>
    </message>
</context>
<context>
    <name>email_utils</name>
    <message>
        <source>An error occurred while sending the email. Detail: {detail}</source>
        <translation>Při odesílání emailu došlo k chybě. Detail: {detail}</translation>
    </message>
    <message>
        <source>Authentication failed — wrong username or password.</source>
        <translation>Ověření selhalo — nesprávné uživatelské jméno nebo heslo.</translation>
    </message>
    <message>
        <source>Connection refused — the server is not accepting connections on this port.</source>
        <translation>Připojení odmítnuto — server nepřijímá připojení na tomto portu.</translation>
    </message>
    <message>
        <source>Connection timed out — the server did not respond in time.</source>
        <translation>Připojení vypršelo — server neodpověděl včas.</translation>
    </message>
    <message>
        <source>Could not connect to the mail server for sending emails.</source>
        <translation>Nepodařilo se připojit k poštovnímu serveru pro odesílání emailů.</translation>
    </message>
    <message>
        <source>Could not connect to the mail server. Detail: {detail}</source>
        <translation>Nepodařilo se připojit k poštovnímu serveru. Detail: {detail}</translation>
    </message>
    <message>
        <source>Could not reach the mail server. Detail: {detail}</source>
        <translation>Nepodařilo se spojit s poštovním serverem. Detail: {detail}</translation>
    </message>
    <message>
        <source>Secure connection failed — please check the encryption (StartTLS / SSL) settings and the port number.</source>
        <translation>Zabezpečené připojení selhalo — zkontrolujte prosím nastavení šifrování (StartTLS / SSL) a číslo portu.</translation>
    </message>
    <message>
        <source>This machine does not trust the certificate of the mail server. Ask its administrator for a trusted one, or switch on &quot;Disable SSL verification&quot; if you know the server.</source>
        <translation>Tento počítač nedůvěřuje certifikátu poštovního serveru. Požádejte jeho správce o důvěryhodný, nebo zapněte „Zakázat ověření SSL“, pokud server znáte.</translation>
    </message>
    <message>
        <source>Server not found — please check the server address.</source>
        <translation>Server nenalezen — zkontrolujte prosím adresu serveru.</translation>
    </message>
    <message>
        <source>The mail server closed the connection while sending emails.</source>
        <translation>Poštovní server ukončil připojení při odesílání emailů.</translation>
    </message>
    <message>
        <source>The mailbox has no such folder. Create it in your mail program, or type the name of another one. Detail: {detail}</source>
        <translation>Schránka takovou složku nemá. Vytvořte ji ve svém poštovním programu, nebo zadejte název jiné. Detail: {detail}</translation>
    </message>
    <message>
        <source>The mail server rejected the request while receiving emails. Detail: {detail}</source>
        <translation>Poštovní server odmítl požadavek při přijímání emailů. Detail: {detail}</translation>
    </message>
</context>
<context>
    <name>EmailSeenStatus</name>
    <message>
        <source>All emails</source>
        <translation>Všechny emaily</translation>
    </message>
    <message>
        <source>Only seen emails</source>
        <translation>Pouze přečtené emaily</translation>
    </message>
    <message>
        <source>Only unseen emails</source>
        <translation>Pouze nepřečtené emaily</translation>
    </message>
</context>
<context>
    <name>EnableStateEnum</name>
    <message>
        <source>Disabled</source>
        <translation>Vypnuto</translation>
    </message>
    <message>
        <source>Enabled</source>
        <translation>Povoleno</translation>
    </message>
    <message>
        <source>Enabled (Prod)</source>
        <translation>Povoleno (jen Prod)</translation>
    </message>
    <message>
        <source>Enabled (Test)</source>
        <translation>Povoleno (jen Test)</translation>
    </message>
    <message>
        <source>Run Always</source>
        <translation>Spustit vždy</translation>
    </message>
    <message>
        <source>Run on Failure</source>
        <translation>Spustit při selhání</translation>
    </message>
</context>
<context>
    <name>EnvironmentWidget</name>
    <message>
        <source>Prod</source>
        <translation>Prod</translation>
    </message>
    <message>
        <source>Test</source>
        <translation>Test</translation>
    </message>
    <message>
        <source>Toggle between environments
Test (bug icon)
Prod (pepper icon)
This setting also toggles TARVIK_DEBUG variable</source>
        <translation>Přepínání mezi prostředími
Test (ikona brouka)
Prod (ikona papriky)
Toto nastavení také přepíná proměnnou TARVIK_DEBUG</translation>
    </message>
</context>
<context>
    <name>ExceptionBox</name>
    <message>
        <source>Exception occurred</source>
        <translation>Vyskytla se výjimka</translation>
    </message>
</context>
<context>
    <name>ExceptionDialog</name>
    <message>
        <source>Unknown</source>
        <translation>Neznámá</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>Chyba</translation>
    </message>
    <message>
        <source>Details</source>
        <translation>Podrobnosti</translation>
    </message>
    <message>
        <source>Show Block</source>
        <translation>Ukázat blok</translation>
    </message>
    <message>
        <source>Show Log</source>
        <translation>Ukázat log</translation>
    </message>
</context>
<context>
    <name>ExecuteState</name>
    <message>
        <source>Error</source>
        <translation>Chyba</translation>
    </message>
    <message>
        <source>Error - skipped</source>
        <translation>Chyba - přeskočeno</translation>
    </message>
    <message>
        <source>Not executed</source>
        <translation>Nespuštěno</translation>
    </message>
    <message>
        <source>Running</source>
        <translation>Beží</translation>
    </message>
    <message>
        <source>Skipped</source>
        <translation>Přeskočeno</translation>
    </message>
    <message>
        <source>Stopped</source>
        <translation>Zastaveno</translation>
    </message>
    <message>
        <source>Success</source>
        <translation>Úspěch</translation>
    </message>
    <message>
        <source>Unknown</source>
        <translation>Neznámé</translation>
    </message>
</context>
<context>
    <name>ExecutionStatusWidget</name>
    <message>
        <source>0</source>
        <translation>0</translation>
    </message>
    <message>
        <source>Consumed Actions:</source>
        <translation>Spotřebované akce:</translation>
    </message>
    <message>
        <source>Consumed actions since the application was started. Resets when the application is closed.</source>
        <translation>Spotřebované akce od spuštění aplikace. Resetuje se při zavření aplikace.</translation>
    </message>
    <message>
        <source>Execution Status</source>
        <translation>Stav běhu</translation>
    </message>
    <message>
        <source>Undefined</source>
        <translation>Nedefinováno</translation>
    </message>
</context>
<context>
    <name>ExpandPreviewButton</name>
    <message>
        <source>Show full preview...</source>
        <translation>Zobrazit celý náhled...</translation>
    </message>
    <message>
        <source>Value Preview</source>
        <translation>Náhled hodnoty</translation>
    </message>
</context>
<context>
    <name>ExtractEmails</name>
    <message>
        <source>Folder</source>
        <translation>Složka</translation>
    </message>
    <message>
        <source>Folder name cannot be empty</source>
        <translation>Název složky nesmí být prázdný</translation>
    </message>
    <message>
        <source>Variable name cannot be empty</source>
        <translation>Název proměnné nesmí být prázdný</translation>
    </message>
</context>
<context>
    <name>ExtractPDFAction</name>
    <message>
        <source>File</source>
        <translation>Soubor</translation>
    </message>
    <message>
        <source>Input file must be provided!</source>
        <translation>Chybí vstupní soubor!</translation>
    </message>
    <message>
        <source>Search elements are required!</source>
        <translation>Chybí hledané prvky!</translation>
    </message>
    <message>
        <source>Variable name is required!</source>
        <translation>Chybí název proměnné!</translation>
    </message>
</context>
<context>
    <name>FetchEmails</name>
    <message>
        <source>Account</source>
        <translation>Účet</translation>
    </message>
    <message>
        <source>Folder</source>
        <translation>Složka</translation>
    </message>
    <message>
        <source>Folder cannot be empty</source>
        <translation>Složka nesmí být prázdná</translation>
    </message>
    <message>
        <source>Variable name cannot be empty</source>
        <translation>Název proměnné nesmí být prázdný</translation>
    </message>
</context>
<context>
    <name>field_name</name>
    <message>
        <source>Above</source>
        <translation>Nad</translation>
    </message>
    <message>
        <source>Additional Message</source>
        <translation>Dodatečná zpráva</translation>
    </message>
    <message>
        <source>Additional Parameters</source>
        <translation>Další parametry</translation>
    </message>
    <message>
        <source>Area</source>
        <translation>Oblast</translation>
    </message>
    <message>
        <source>As Admin</source>
        <translation>Jako správce</translation>
    </message>
    <message>
        <source>Assignment</source>
        <translation>Přiřazení</translation>
    </message>
    <message>
        <source>Authority URL</source>
        <translation>URL autority</translation>
    </message>
    <message>
        <source>Below</source>
        <translation>Pod</translation>
    </message>
    <message>
        <source>Boolean</source>
        <translation>Ano nebo ne</translation>
    </message>
    <message>
        <source>Bottom offset</source>
        <translation>Odsazení zdola</translation>
    </message>
    <message>
        <source>Button</source>
        <translation>Tlačítko</translation>
    </message>
    <message>
        <source>Channel ID</source>
        <translation>ID kanálu</translation>
    </message>
    <message>
        <source>CheckBox</source>
        <translation>Zaškrtávací pole</translation>
    </message>
    <message>
        <source>Class name</source>
        <translation>Název třídy</translation>
    </message>
    <message>
        <source>Class path</source>
        <translation>Cesta ke třídě</translation>
    </message>
    <message>
        <source>Clear before typing</source>
        <translation>Před psaním vymazat</translation>
    </message>
    <message>
        <source>Clicks</source>
        <translation>Kliky</translation>
    </message>
    <message>
        <source>Clicks (mouse-only)</source>
        <translation>Kliky (pouze myší)</translation>
    </message>
    <message>
        <source>Client ID</source>
        <translation>ID klienta</translation>
    </message>
    <message>
        <source>Clipboard</source>
        <translation>Schránka</translation>
    </message>
    <message>
        <source>Code</source>
        <translation>Kód</translation>
    </message>
    <message>
        <source>Collection Of Items variable</source>
        <translation>Proměnná se seznamem</translation>
    </message>
    <message>
        <source>Command</source>
        <translation>Příkaz</translation>
    </message>
    <message>
        <source>Comment</source>
        <translation>Komentář</translation>
    </message>
    <message>
        <source>Condition</source>
        <translation>Podmínka</translation>
    </message>
    <message>
        <source>Config</source>
        <translation>Konfigurace</translation>
    </message>
    <message>
        <source>Current Item variable</source>
        <translation>Proměnná aktuální položky</translation>
    </message>
    <message>
        <source>Custom JSON schema</source>
        <translation>Vlastní schéma JSON</translation>
    </message>
    <message>
        <source>CustomBox</source>
        <translation>Vlastní box</translation>
    </message>
    <message>
        <source>Database</source>
        <translation>Databáze</translation>
    </message>
    <message>
        <source>Decimal</source>
        <translation>Oddělovač desetinných míst</translation>
    </message>
    <message>
        <source>Decimal number</source>
        <translation>Desetinné číslo</translation>
    </message>
    <message>
        <source>Delimiter</source>
        <translation>Oddělovač</translation>
    </message>
    <message>
        <source>Delivery</source>
        <translation>Doručení</translation>
    </message>
    <message>
        <source>Destination Folder</source>
        <translation>Cílová složka</translation>
    </message>
    <message>
        <source>Destination directory</source>
        <translation>Cílová složka</translation>
    </message>
    <message>
        <source>Direction</source>
        <translation>Směr</translation>
    </message>
    <message>
        <source>Disable SSL verification</source>
        <translation>Zakázat ověření SSL</translation>
    </message>
    <message>
        <source>Document path</source>
        <translation>Cesta k dokumentu</translation>
    </message>
    <message>
        <source>Element index</source>
        <translation>Index prvku</translation>
    </message>
    <message>
        <source>Email Account</source>
        <translation>E-mailový účet</translation>
    </message>
    <message>
        <source>Email Account (SMTP)</source>
        <translation>E-mailový účet (SMTP)</translation>
    </message>
    <message>
        <source>Email Client</source>
        <translation>Emailový klient</translation>
    </message>
    <message>
        <source>Email Client Variable</source>
        <translation>Proměnná emailového klienta</translation>
    </message>
    <message>
        <source>Email Message</source>
        <translation>Emailová zpráva</translation>
    </message>
    <message>
        <source>Email UUID</source>
        <translation>UUID emailu</translation>
    </message>
    <message>
        <source>Email address</source>
        <translation>Emailová adresa</translation>
    </message>
    <message>
        <source>Email server</source>
        <translation>Emailový server</translation>
    </message>
    <message>
        <source>Encoding</source>
        <translation>Kódování</translation>
    </message>
    <message>
        <source>Encrypt</source>
        <translation>Šifrovat</translation>
    </message>
    <message>
        <source>Expression</source>
        <translation>Výraz</translation>
    </message>
    <message>
        <source>Extract template</source>
        <translation>Šablona pro vytěžení</translation>
    </message>
    <message>
        <source>File</source>
        <translation>Soubor</translation>
    </message>
    <message>
        <source>File Path</source>
        <translation>Cesta k souboru</translation>
    </message>
    <message>
        <source>Filter by seen status</source>
        <translation>Filtrovat podle přečtení</translation>
    </message>
    <message>
        <source>Find method</source>
        <translation>Metoda hledání</translation>
    </message>
    <message>
        <source>Folder</source>
        <translation>Složka</translation>
    </message>
    <message>
        <source>Force</source>
        <translation>Vynutit</translation>
    </message>
    <message>
        <source>From</source>
        <translation>Z</translation>
    </message>
    <message>
        <source>Height</source>
        <translation>Výška</translation>
    </message>
    <message>
        <source>Icon</source>
        <translation>Ikona</translation>
    </message>
    <message>
        <source>Ignore length limit</source>
        <translation>Ignorovat omezení délky</translation>
    </message>
    <message>
        <source>Ignore timeout exception</source>
        <translation>Pokračovat po vypršení času</translation>
    </message>
    <message>
        <source>Image</source>
        <translation>Obrázek</translation>
    </message>
    <message>
        <source>Image File Path</source>
        <translation>Cesta k souboru obrázku</translation>
    </message>
    <message>
        <source>Info</source>
        <translation>Informace</translation>
    </message>
    <message>
        <source>Input</source>
        <translation>Vstup</translation>
    </message>
    <message>
        <source>Input Values</source>
        <translation>Vstupní hodnoty</translation>
    </message>
    <message>
        <source>Inside</source>
        <translation>Uvnitř</translation>
    </message>
    <message>
        <source>Instructions</source>
        <translation>Pokyny</translation>
    </message>
    <message>
        <source>Integer</source>
        <translation>Celé číslo</translation>
    </message>
    <message>
        <source>Item Identifiers</source>
        <translation>Identifikátory položek</translation>
    </message>
    <message>
        <source>Iterator variable</source>
        <translation>Počítací proměnná</translation>
    </message>
    <message>
        <source>Keep alive</source>
        <translation>Udržovat naživu</translation>
    </message>
    <message>
        <source>Key</source>
        <translation>Klávesa</translation>
    </message>
    <message>
        <source>Key after typing</source>
        <translation>Klávesa po napsání</translation>
    </message>
    <message>
        <source>Key modifiers</source>
        <translation>Přídavné klávesy</translation>
    </message>
    <message>
        <source>Label</source>
        <translation>Popisek</translation>
    </message>
    <message>
        <source>Language</source>
        <translation>Jazyk</translation>
    </message>
    <message>
        <source>Left offset</source>
        <translation>Odsazení zleva</translation>
    </message>
    <message>
        <source>Limit</source>
        <translation>Limit</translation>
    </message>
    <message>
        <source>Line Terminator</source>
        <translation>Ukončení řádku</translation>
    </message>
    <message>
        <source>Local Destination Path</source>
        <translation>Místní cílová cesta</translation>
    </message>
    <message>
        <source>Local File Path</source>
        <translation>Místní cesta k souboru</translation>
    </message>
    <message>
        <source>Mark as seen</source>
        <translation>Označit jako přečtené</translation>
    </message>
    <message>
        <source>Max scrolls</source>
        <translation>Max. počet posunutí</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Zpráva</translation>
    </message>
    <message>
        <source>No Verify</source>
        <translation>Neověřovat</translation>
    </message>
    <message>
        <source>OAuth2</source>
        <translation>OAuth2</translation>
    </message>
    <message>
        <source>Offset X</source>
        <translation>Odsazení souřadnice X</translation>
    </message>
    <message>
        <source>Offset Y</source>
        <translation>Odsazení souřadnice Y</translation>
    </message>
    <message>
        <source>OnTheLeft</source>
        <translation>Nalevo od</translation>
    </message>
    <message>
        <source>OnTheRight</source>
        <translation>Napravo od</translation>
    </message>
    <message>
        <source>Operation</source>
        <translation>Operace</translation>
    </message>
    <message>
        <source>Order Number Formats</source>
        <translation>Formáty čísla objednávky</translation>
    </message>
    <message>
        <source>Order Number Ignore Keywords</source>
        <translation>Ignorovaná klíčová slova čísla objednávky</translation>
    </message>
    <message>
        <source>PDF File Path</source>
        <translation>Cesta k souboru PDF</translation>
    </message>
    <message>
        <source>PDF File Path (input)</source>
        <translation>Cesta k souboru PDF (vstup)</translation>
    </message>
    <message>
        <source>PDF File Path (output)</source>
        <translation>Cesta k souboru PDF (výstup)</translation>
    </message>
    <message>
        <source>Parameters</source>
        <translation>Parametry</translation>
    </message>
    <message>
        <source>Password</source>
        <translation>Heslo</translation>
    </message>
    <message>
        <source>Path to directory</source>
        <translation>Cesta ke složce</translation>
    </message>
    <message>
        <source>Path to file</source>
        <translation>Cesta k souboru</translation>
    </message>
    <message>
        <source>Plain Login</source>
        <translation>Přihlášení prostým textem</translation>
    </message>
    <message>
        <source>Port</source>
        <translation>Port</translation>
    </message>
    <message>
        <source>Preserve Ratio</source>
        <translation>Zachovat poměr stran</translation>
    </message>
    <message>
        <source>Prompt</source>
        <translation>Pokyn</translation>
    </message>
    <message>
        <source>Query</source>
        <translation>Dotaz</translation>
    </message>
    <message>
        <source>RadioButton</source>
        <translation>Rádiové tlačítko</translation>
    </message>
    <message>
        <source>Recipients</source>
        <translation>Příjemci</translation>
    </message>
    <message>
        <source>Recursive</source>
        <translation>Rekurzivně</translation>
    </message>
    <message>
        <source>Reference</source>
        <translation>Reference</translation>
    </message>
    <message>
        <source>RegexText</source>
        <translation>Text podle vzoru</translation>
    </message>
    <message>
        <source>Remote Destination Path</source>
        <translation>Vzdálená cílová cesta</translation>
    </message>
    <message>
        <source>Remote File Path</source>
        <translation>Vzdálená cesta k souboru</translation>
    </message>
    <message>
        <source>Repeat type</source>
        <translation>Typ opakování</translation>
    </message>
    <message>
        <source>Report Subject</source>
        <translation>Předmět reportu</translation>
    </message>
    <message>
        <source>Require All Values</source>
        <translation>Vyžadovat všechny hodnoty</translation>
    </message>
    <message>
        <source>Required success</source>
        <translation>Vyžadovaný úspěch</translation>
    </message>
    <message>
        <source>Result is secret</source>
        <translation>Utajit výsledek</translation>
    </message>
    <message>
        <source>Result type</source>
        <translation>Typ výsledku</translation>
    </message>
    <message>
        <source>Right offset</source>
        <translation>Odsazení zprava</translation>
    </message>
    <message>
        <source>Run Action</source>
        <translation>Spustit akci</translation>
    </message>
    <message>
        <source>Run as admin</source>
        <translation>Spustit jako správce</translation>
    </message>
    <message>
        <source>SQL Driver</source>
        <translation>Ovladač SQL</translation>
    </message>
    <message>
        <source>SQL Query</source>
        <translation>Dotaz SQL</translation>
    </message>
    <message>
        <source>Save Client To Variable</source>
        <translation>Uložit klienta do proměnné</translation>
    </message>
    <message>
        <source>Save Emails To Variable</source>
        <translation>Uložit emaily do proměnné</translation>
    </message>
    <message>
        <source>Save report to logs</source>
        <translation>Uložit report do logů</translation>
    </message>
    <message>
        <source>Save to variable</source>
        <translation>Uložit do proměnné</translation>
    </message>
    <message>
        <source>Save to variable (name)</source>
        <translation>Uložit do proměnné (název)</translation>
    </message>
    <message>
        <source>Scenario File Path</source>
        <translation>Cesta k souboru scénáře</translation>
    </message>
    <message>
        <source>Screen</source>
        <translation>Obrazovka</translation>
    </message>
    <message>
        <source>Search Alignment</source>
        <translation>Zarovnání hledání</translation>
    </message>
    <message>
        <source>Search Elements</source>
        <translation>Hledané prvky</translation>
    </message>
    <message>
        <source>Search Object</source>
        <translation>Objekt k vyhledání</translation>
    </message>
    <message>
        <source>Search object</source>
        <translation>Objekt k vyhledání</translation>
    </message>
    <message>
        <source>Search same row</source>
        <translation>Hledat ve stejném řádku</translation>
    </message>
    <message>
        <source>Secret</source>
        <translation>Tajemství</translation>
    </message>
    <message>
        <source>Section ID</source>
        <translation>ID sekce</translation>
    </message>
    <message>
        <source>Section Title</source>
        <translation>Nadpis sekce</translation>
    </message>
    <message>
        <source>Section name</source>
        <translation>Název sekce</translation>
    </message>
    <message>
        <source>Send as HTML</source>
        <translation>Odeslat jako HTML</translation>
    </message>
    <message>
        <source>Send from email</source>
        <translation>Odeslat z emailu</translation>
    </message>
    <message>
        <source>Send image context</source>
        <translation>Odeslat kontext obrázku</translation>
    </message>
    <message>
        <source>Sender Name</source>
        <translation>Jméno odesílatele</translation>
    </message>
    <message>
        <source>Sensitive Data</source>
        <translation>Citlivá data</translation>
    </message>
    <message>
        <source>Sensitive data</source>
        <translation>Citlivá data</translation>
    </message>
    <message>
        <source>Server</source>
        <translation>Server</translation>
    </message>
    <message>
        <source>Slack Token</source>
        <translation>Token slacku</translation>
    </message>
    <message>
        <source>Sleep Time</source>
        <translation>Délka pauzy</translation>
    </message>
    <message>
        <source>Sleep time</source>
        <translation>Délka pauzy</translation>
    </message>
    <message>
        <source>Source Folder</source>
        <translation>Zdrojová složka</translation>
    </message>
    <message>
        <source>Source Type</source>
        <translation>Typ zdroje</translation>
    </message>
    <message>
        <source>Source file</source>
        <translation>Zdrojový soubor</translation>
    </message>
    <message>
        <source>StartTLS</source>
        <translation>StartTLS</translation>
    </message>
    <message>
        <source>Strict</source>
        <translation>Přesně</translation>
    </message>
    <message>
        <source>String</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Subject</source>
        <translation>Předmět</translation>
    </message>
    <message>
        <source>Tarvik Cloud</source>
        <translation>Tarvik Cloud</translation>
    </message>
    <message>
        <source>Text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Text to type</source>
        <translation>Text k napsání</translation>
    </message>
    <message>
        <source>TextArea</source>
        <translation>Textová oblast</translation>
    </message>
    <message>
        <source>Threshold</source>
        <translation>Práh</translation>
    </message>
    <message>
        <source>Timeout</source>
        <translation>Časový limit</translation>
    </message>
    <message>
        <source>Timeout between actions</source>
        <translation>Pauza mezi akcemi</translation>
    </message>
    <message>
        <source>Times</source>
        <translation>Počet opakování</translation>
    </message>
    <message>
        <source>Title</source>
        <translation>Název</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Do</translation>
    </message>
    <message>
        <source>Top offset</source>
        <translation>Odsazení shora</translation>
    </message>
    <message>
        <source>Transfer Type</source>
        <translation>Typ přenosu</translation>
    </message>
    <message>
        <source>Treat "Email server" as a service endpoint</source>
        <translation>Použít pole "Emailový server" jako koncový bod služby.</translation>
    </message>
    <message>
        <source>Trust Server Certificate</source>
        <translation>Důvěřovat certifikátu serveru</translation>
    </message>
    <message>
        <source>Trusted Connection</source>
        <translation>Důvěryhodné připojení</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
    <message>
        <source>URL</source>
        <translation>URL</translation>
    </message>
    <message>
        <source>Unencrypted</source>
        <translation>Nešifrovaně</translation>
    </message>
    <message>
        <source>Use likely area</source>
        <translation>Použít pravděpodobnou oblast</translation>
    </message>
    <message>
        <source>Username</source>
        <translation>Uživatelské jméno</translation>
    </message>
    <message>
        <source>Value</source>
        <translation>Hodnota</translation>
    </message>
    <message>
        <source>Variable</source>
        <translation>Proměnná</translation>
    </message>
    <message>
        <source>Variable name</source>
        <translation>Název proměnné</translation>
    </message>
    <message>
        <source>Wait after</source>
        <translation>Počkat po</translation>
    </message>
    <message>
        <source>Wait before search object</source>
        <translation>Počkat před hledáním objektu</translation>
    </message>
    <message>
        <source>Wait between scrolls</source>
        <translation>Počkat mezi posunutími</translation>
    </message>
    <message>
        <source>Webhook URL</source>
        <translation>URL webhooku</translation>
    </message>
    <message>
        <source>Width</source>
        <translation>Šířka</translation>
    </message>
    <message>
        <source>X</source>
        <translation>Souřadnice X</translation>
    </message>
    <message>
        <source>X max</source>
        <translation>Maximální souřadnice X</translation>
    </message>
    <message>
        <source>X min</source>
        <translation>Minimální souřadnice X</translation>
    </message>
    <message>
        <source>Y</source>
        <translation>Souřadnice Y</translation>
    </message>
    <message>
        <source>Y max</source>
        <translation>Maximální souřadnice Y</translation>
    </message>
    <message>
        <source>Y min</source>
        <translation>Minimální souřadnice Y</translation>
    </message>
    <message>
        <source>[IMAP] Basic Auth</source>
        <translation>[IMAP] Základní ověření</translation>
    </message>
    <message>
        <source>[IMAP] Exchange</source>
        <translation>[IMAP] Exchange</translation>
    </message>
    <message>
        <source>[IMAP] Outlook OAuth2</source>
        <translation>[IMAP] Outlook OAuth2</translation>
    </message>
    <message>
        <source>[SMTP] Basic Auth</source>
        <translation>[SMTP] Základní ověření</translation>
    </message>
    <message>
        <source>[SMTP] Exchange</source>
        <translation>[SMTP] Exchange</translation>
    </message>
    <message>
        <source>[SMTP] Outlook OAuth2</source>
        <translation>[SMTP] Outlook OAuth2</translation>
    </message>
</context>
<context>
    <name>FieldWidget</name>
    <message>
        <source>Leave without a value</source>
        <translation>Ponechat bez hodnoty</translation>
    </message>
    <message>
        <source>This is only a text. For the value of {variable}, click VAR.</source>
        <translation>Toto je jen text. Pro hodnotu {variable} klikněte na VAR.</translation>
    </message>
    <message>
        <source>Use an expression with variables</source>
        <translation>Použít výraz s proměnnými</translation>
    </message>
</context>
<context>
    <name>FileInputEdit</name>
    <message>
        <source>All Files</source>
        <translation>Všechny soubory</translation>
    </message>
    <message>
        <source>Navigate to file</source>
        <translation>Přejděte k souboru</translation>
    </message>
    <message>
        <source>Select file</source>
        <translation>Zvolte soubor</translation>
    </message>
</context>
<context>
    <name>FileSelector</name>
    <message>
        <source>All Files (*)</source>
        <translation>Všechny Soubory (*)</translation>
    </message>
    <message>
        <source>Open File</source>
        <translation>Otevřít soubor</translation>
    </message>
    <message>
        <source>Save File</source>
        <translation>Uložit soubor</translation>
    </message>
    <message>
        <source>Select Directory</source>
        <translation>Zvolte složku</translation>
    </message>
    <message>
        <source>{name} Files (*.{ext})</source>
        <translation>Soubory {name} (*.{ext})</translation>
    </message>
</context>
<context>
    <name>FilesWidget</name>
    <message>
        <source>(empty)</source>
        <translation>(prázdné)</translation>
    </message>
    <message>
        <source>Are you sure you want to delete '{}'?</source>
        <translation>Opravdu chcete smazat '{}'?</translation>
    </message>
    <message>
        <source>Are you sure you want to delete all files in '{}'?</source>
        <translation>Opravdu chcete smazat všechny soubory ve složce '{}'?</translation>
    </message>
    <message>
        <source>Clear folder</source>
        <translation>Vyprázdnit složku</translation>
    </message>
    <message>
        <source>Copy path</source>
        <translation>Kopírovat cestu</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Smazat</translation>
    </message>
    <message>
        <source>Delete all files in this folder</source>
        <translation>Smazat všechny soubory v této složce</translation>
    </message>
    <message>
        <source>Delete item</source>
        <translation>Smazat položku</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>Chyba</translation>
    </message>
    <message>
        <source>Failed to delete item: {}</source>
        <translation>Nepodařilo se smazat položku: {}</translation>
    </message>
    <message>
        <source>Files</source>
        <translation>Soubory</translation>
    </message>
    <message>
        <source>Not configured</source>
        <translation>Nenakonfigurováno</translation>
    </message>
    <message>
        <source>Open</source>
        <translation>Otevřít</translation>
    </message>
    <message>
        <source>Open folder in file explorer</source>
        <translation>Otevřít složku v průzkumníku souborů</translation>
    </message>
    <message>
        <source>Refresh</source>
        <translation>Obnovit</translation>
    </message>
    <message>
        <source>Shared folder (RDP)</source>
        <translation>Sdílená složka (RDP)</translation>
    </message>
    <message>
        <source>Temp (this session)</source>
        <translation>Dočasné (tato relace)</translation>
    </message>
    <message>
        <source>[Folder not accessible]</source>
        <translation>[Složka není přístupná]</translation>
    </message>
    <message>
        <source>[Permission denied]</source>
        <translation>[Přístup odepřen]</translation>
    </message>
</context>
<context>
    <name>ForwardEmail</name>
    <message>
        <source>Account</source>
        <translation>Účet</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Proměnná s emailovou zprávou nesmí být prázdná</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Zpráva</translation>
    </message>
</context>
<context>
    <name>GenerateEditorAction</name>
    <message>
        <source>Actions</source>
        <translation>Akce</translation>
    </message>
    <message>
        <source>Prompt</source>
        <translation>Pokyn</translation>
    </message>
    <message>
        <source>Title</source>
        <translation>Název</translation>
    </message>
</context>
<context>
    <name>GetAction</name>
    <message>
        <source>Nothing was found, so the variable '{}' is None.</source>
        <translation>Nic nebylo nalezeno, proměnná '{}' je proto prázdná.</translation>
    </message>
    <message>
        <source>Set</source>
        <translation>Nastav</translation>
    </message>
    <message>
        <source>To</source>
        <translation>Na</translation>
    </message>
    <message>
        <source>Variable name is empty!</source>
        <translation>Název proměnné je prázdný!</translation>
    </message>
</context>
<context>
    <name>GetCommandResult</name>
    <message>
        <source>Raw output</source>
        <translation>Nezpracovaný výstup</translation>
    </message>
    <message>
        <source>Regex</source>
        <translation>Regulární výraz</translation>
    </message>
    <message>
        <source>Text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Visibility (bool)</source>
        <translation>Je vidět?</translation>
    </message>
</context>
<context>
    <name>GoToUrlAction</name>
    <message>
        <source>URL</source>
        <translation>URL</translation>
    </message>
</context>
<context>
    <name>HideableStringWidget</name>
    <message>
        <source>Mark as secret</source>
        <translation>Označit jako tajné</translation>
    </message>
</context>
<context>
    <name>HourlyScheduleWidget</name>
    <message>
        <source>At:</source>
        <translation>V:</translation>
    </message>
    <message>
        <source>Every hour at minute {minute}.</source>
        <translation>Každou hodinu v {minute}. minutě.</translation>
    </message>
    <message>
        <source>Every {hour} hours at minute {minute}.</source>
        <translation>Každých {hour} hodin v {minute}. minutě.</translation>
    </message>
    <message>
        <source>Every:</source>
        <translation>Každé:</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Hodinové nastavení</translation>
    </message>
    <message>
        <source>Repeat every X hours.</source>
        <translation>Opakovat každých X hodin.</translation>
    </message>
    <message>
        <source>Run at minute M.</source>
        <translation>Spustit v M. minutě.</translation>
    </message>
    <message>
        <source>hour(s)</source>
        <translation>hodin</translation>
    </message>
    <message>
        <source>minute</source>
        <translation>minut</translation>
    </message>
</context>
<context>
    <name>ImageViewerWidget</name>
    <message>
        <source>Clear</source>
        <translation>Vymazat</translation>
    </message>
    <message>
        <source>Image Files</source>
        <translation>Soubory obrázků</translation>
    </message>
    <message>
        <source>Load from file</source>
        <translation>Načíst ze souboru</translation>
    </message>
    <message>
        <source>Load image from file</source>
        <translation>Načíst obrázek ze souboru</translation>
    </message>
    <message>
        <source>Open Image</source>
        <translation>Otevřít obrázek</translation>
    </message>
</context>
<context>
    <name>ImportScenarioAction</name>
    <message>
        <source>Actions</source>
        <translation>Akce</translation>
    </message>
    <message>
        <source>File</source>
        <translation>Soubor</translation>
    </message>
    <message>
        <source>No file selected</source>
        <translation>Není vybrán žádný soubor</translation>
    </message>
</context>
<context>
    <name>InputFormDialog</name>
    <message>
        <source>Input Form</source>
        <translation>Vstupní formulář</translation>
    </message>
    <message>
        <source>Name</source>
        <translation>Název</translation>
    </message>
    <message>
        <source>Select Directory</source>
        <translation>Zvolte složku</translation>
    </message>
    <message>
        <source>Select File</source>
        <translation>Vyberte soubor</translation>
    </message>
    <message>
        <source>Submit</source>
        <translation>Potvrdit</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
    <message>
        <source>Value</source>
        <translation>Hodnota</translation>
    </message>
</context>
<context>
    <name>InsertionSlotWidget</name>
    <message>
        <source>Add an action from the list</source>
        <translation>Přidat akci ze seznamu</translation>
    </message>
    <message>
        <source>Click to add an action here.</source>
        <translation>Kliknutím zde přidáte akci.</translation>
    </message>
    <message>
        <source>Enter to submit, Shift+Enter for a new line (paste several lines to add multiple actions at once)</source>
        <translation>Enter pro odeslání, Shift+Enter pro nový řádek (vložením více řádků přidáte více akcí najednou)</translation>
    </message>
    <message>
        <source>e.g. "Click the Login button"</source>
        <translation>např. „Klikni na tlačítko Přihlásit“</translation>
    </message>
    <message>
        <source>e.g. "Open www.example.com"</source>
        <translation>např. "Otevřít www.example.com"</translation>
    </message>
    <message>
        <source>⟳  Generating…</source>
        <translation>⟳  Generování…</translation>
    </message>
</context>
<context>
    <name>InteractiveTableWidget</name>
    <message>
        <source>Add</source>
        <translation>Přidat</translation>
    </message>
    <message>
        <source>Delete this row</source>
        <translation>Smazat tento řádek</translation>
    </message>
    <message>
        <source>Field Name</source>
        <translation>Název pole</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
    <message>
        <source>Variable Name</source>
        <translation>Název proměnné</translation>
    </message>
    <message>
        <source>Key</source>
        <translation>Klíč</translation>
    </message>
    <message>
        <source>Default Value</source>
        <translation>Výchozí hodnota</translation>
    </message>
    <message>
        <source>Element</source>
        <translation>Prvek</translation>
    </message>
</context>
<context>
    <name>InvalidAction</name>
    <message>
        <source>Action not compatible with new version or an import error occured. Please remove this action and make a new one.</source>
        <translation>Akce není kompatibilní s novou verzí nebo došlo k chybě importu. Odstraňte prosím tuto akci a vytvořte novou.</translation>
    </message>
    <message>
        <source>Invalid - {}</source>
        <translation>Neplatné - {}</translation>
    </message>
</context>
<context>
    <name>KeyboardDialog</name>
    <message>
        <source>Clear</source>
        <translation>Vymazat</translation>
    </message>
    <message>
        <source>Current key combination:</source>
        <translation>Aktuální klávesová zkratka:</translation>
    </message>
    <message>
        <source>Often used key combinations:</source>
        <translation>Často používané klávesové zkratky:</translation>
    </message>
    <message>
        <source>Select key combination</source>
        <translation>Vyberte klávesovou zkratku</translation>
    </message>
    <message>
        <source>Select keys:</source>
        <translation>Vyberte klávesy:</translation>
    </message>
</context>
<context>
    <name>KeyEdit</name>
    <message>
        <source>Push key combination</source>
        <translation>Stiskněte klávesovou zkratku</translation>
    </message>
</context>
<context>
    <name>KeyShortcut</name>
    <message>
        <source>Key can not be None!</source>
        <translation>Vyberte klávesu!</translation>
    </message>
    <message>
        <source>Press</source>
        <translation>Stisknout</translation>
    </message>
</context>
<context>
    <name>KeyShortcutWidget</name>
    <message>
        <source>Select</source>
        <translation>Vybrat</translation>
    </message>
</context>
<context>
    <name>LLMCompactWidget</name>
    <message>
        <source>Apply</source>
        <translation>Použít</translation>
    </message>
    <message>
        <source>Clear</source>
        <translation>Vyčistit</translation>
    </message>
    <message>
        <source>Condition or Logic</source>
        <translation>Podmínka nebo výraz</translation>
    </message>
    <message>
        <source>Copy</source>
        <translation>Kopírovat</translation>
    </message>
    <message>
        <source>Describe your condition or logic...</source>
        <translation>Popište Vaši podmínku nebo výraz...</translation>
    </message>
    <message>
        <source>Expression Generator</source>
        <translation>Generátor výrazů</translation>
    </message>
    <message>
        <source>Generate</source>
        <translation>Generovat</translation>
    </message>
    <message>
        <source>Generated Expression</source>
        <translation>Výsledný výraz</translation>
    </message>
    <message>
        <source>Generated expression will appear here...</source>
        <translation>Vygenerovaný výraz se objeví zde...</translation>
    </message>
    <message>
        <source>Generating...</source>
        <translation>Generuji...</translation>
    </message>
</context>
<context>
    <name>LocaleComboBox</name>
    <message>
        <source>Czech</source>
        <translation>Čeština</translation>
    </message>
    <message>
        <source>English</source>
        <translation>Angličtina</translation>
    </message>
    <message>
        <source>German</source>
        <translation>Němčina</translation>
    </message>
    <message>
        <source>None - can change with system</source>
        <translation>Nenastaveno - může se měnit v systému</translation>
    </message>
</context>
<context>
    <name>LogDetailView</name>
    <message>
        <source>Consumed Actions:</source>
        <translation>Spotřebované akce:</translation>
    </message>
    <message>
        <source>Created time:</source>
        <translation>Čas vytvoření:</translation>
    </message>
    <message>
        <source>Details</source>
        <translation>Podrobnosti</translation>
    </message>
    <message>
        <source>Diagram</source>
        <translation>Diagram</translation>
    </message>
    <message>
        <source>Duration:</source>
        <translation>Doba trvání:</translation>
    </message>
    <message>
        <source>End time:</source>
        <translation>Čas ukončení:</translation>
    </message>
    <message>
        <source>Execution Mode:</source>
        <translation>Druh spuštění:</translation>
    </message>
    <message>
        <source>Failed to load log</source>
        <translation>Nepodařilo se načíst log</translation>
    </message>
    <message>
        <source>File location:</source>
        <translation>Umístění souboru:</translation>
    </message>
    <message>
        <source>Generate Images</source>
        <translation>Generovat obrázky</translation>
    </message>
    <message>
        <source>In logs</source>
        <translation>V logu</translation>
    </message>
    <message>
        <source>In screenshots</source>
        <translation>Ve snímcích obrazovky</translation>
    </message>
    <message>
        <source>Level</source>
        <translation>Úroveň</translation>
    </message>
    <message>
        <source>Loading actions</source>
        <translation>Načítání akcí</translation>
    </message>
    <message>
        <source>Loading log records</source>
        <translation>Načítání záznamů logu</translation>
    </message>
    <message>
        <source>Loading run state</source>
        <translation>Načítání stavu běhu</translation>
    </message>
    <message>
        <source>Loading screenshots</source>
        <translation>Načítání snímků obrazovky</translation>
    </message>
    <message>
        <source>Loading log…</source>
        <translation>Načítání logu…</translation>
    </message>
    <message>
        <source>Log Detail</source>
        <translation>Podrobnosti logu</translation>
    </message>
    <message>
        <source>Logger</source>
        <translation>Logy</translation>
    </message>
    <message>
        <source>Logs</source>
        <translation>Logy</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Zpráva</translation>
    </message>
    <message>
        <source>Project</source>
        <translation>Projekt</translation>
    </message>
    <message>
        <source>Project File:</source>
        <translation>Soubor projektu:</translation>
    </message>
    <message>
        <source>Scenario Name:</source>
        <translation>Název scénáře:</translation>
    </message>
    <message>
        <source>Screenshots</source>
        <translation>Obrázky</translation>
    </message>
    <message>
        <source>Screenshots in this run's archive are already finalized. Regeneration from raw metadata is only available for Tarvik raw log directories.</source>
        <translation>Snímky obrazovky v archivu tohoto běhu jsou již finalizovány. Opětovné generování z původních metadat je dostupné pouze pro adresáře s původními logy Tarvik.</translation>
    </message>
    <message>
        <source>Show error</source>
        <translation>Zobrazit chybu</translation>
    </message>
    <message>
        <source>Status:</source>
        <translation>Stav:</translation>
    </message>
    <message>
        <source>This log was created by a newer editor version ({version}) and may not display correctly.</source>
        <translation>Tento log byl vytvořen novější verzí editoru ({version}) a nemusí se zobrazit správně.</translation>
    </message>
    <message>
        <source>Time</source>
        <translation>Čas</translation>
    </message>
</context>
<context>
    <name>LogViewer</name>
    <message>
        <source>Failed to load logs from the selected directory:

{}

Please make sure you selected a valid run folder — typically named like 'run_**'.</source>
        <translation>Nepodařilo se načíst protokoly z vybraného adresáře:

{}

Ujistěte se, že jste vybrali platnou složku run - obvykle s názvem ‚run_**‘.</translation>
    </message>
    <message>
        <source>Log file not found</source>
        <translation>Soubor logu nenalazen</translation>
    </message>
    <message>
        <source>Log viewer</source>
        <translation>Prohlížeč logů</translation>
    </message>
    <message>
        <source>Select .zip file log</source>
        <translation>Vybrat log ze souboru zip</translation>
    </message>
    <message>
        <source>Select Run Directory</source>
        <translation>Vybrat složku s logy</translation>
    </message>
</context>
<context>
    <name>LoopOverAction</name>
    <message>
        <source>Current Index</source>
        <translation>Aktuální Index</translation>
    </message>
    <message>
        <source>For</source>
        <translation>Pro</translation>
    </message>
    <message>
        <source>In</source>
        <translation>V</translation>
    </message>
    <message>
        <source>Variable name is empty!</source>
        <translation>Název proměnné je prázdný!</translation>
    </message>
</context>
<context>
    <name>LoopRepeatAction</name>
    <message>
        <source>Iterator var</source>
        <translation>Počítací proměnná</translation>
    </message>
    <message>
        <source>Times</source>
        <translation>Počet opakování</translation>
    </message>
</context>
<context>
    <name>LoopWhileAction</name>
    <message>
        <source>Condition</source>
        <translation>Podmínka</translation>
    </message>
    <message>
        <source>Current Index</source>
        <translation>Aktuální Index</translation>
    </message>
    <message>
        <source>Repeat while</source>
        <translation>Opakovat dokud</translation>
    </message>
    <message>
        <source>Repeat while (at least once)</source>
        <translation>Opakovat dokud (alespoň jednou)</translation>
    </message>
</context>
<context>
    <name>LoopWhileRunTypeWidget</name>
    <message>
        <source>Repeat while condition is met</source>
        <translation>Opakovat dokud je podmínka splněna</translation>
    </message>
    <message>
        <source>Repeat while condition is met (Run at least once)</source>
        <translation>Opakovat dokud je podmínka splněna (Proběhne alespoň jednou)</translation>
    </message>
</context>
<context>
    <name>MainWindow</name>
    <message>
        <source>&amp;Edit</source>
        <translation>&amp;Upravit</translation>
    </message>
    <message>
        <source>&amp;File</source>
        <translation>&amp;Soubor</translation>
    </message>
    <message>
        <source>&amp;Help</source>
        <translation>&amp;Nápověda</translation>
    </message>
    <message>
        <source>&amp;Settings</source>
        <translation>Na&amp;stavení</translation>
    </message>
    <message>
        <source>&amp;Teach</source>
        <translation>Uč&amp;it</translation>
    </message>
    <message>
        <source>.zip log (editor)</source>
        <translation>.zip log (editor)</translation>
    </message>
    <message>
        <source>AI text</source>
        <translation>AI text</translation>
    </message>
    <message>
        <source>About</source>
        <translation>O aplikaci</translation>
    </message>
    <message>
        <source>Another editor or program has changed the file '{}' since you opened or saved it here, the last time on {}.

Do you want to replace that version by yours, or keep both and save yours under another name?</source>
        <translation>Jiný editor nebo program změnil soubor '{}' od chvíle, kdy jste ho zde otevřeli nebo uložili, naposledy {}.

Chcete onu verzi nahradit svou, nebo ponechat obě a svou uložit pod jiným názvem?</translation>
    </message>
    <message>
        <source>Application needs to restart to apply new configuration. Please restart the application</source>
        <translation>Aplikace se musí restartovat, aby se použila nová konfigurace. Restartujte prosím aplikaci</translation>
    </message>
    <message>
        <source>Are you sure you want to remove this action?</source>
        <translation>Opravdu chcete odstranit tuto akci?</translation>
    </message>
    <message>
        <source>Auto Mode</source>
        <translation>Automatický režim</translation>
    </message>
    <message>
        <source>Backup File Found</source>
        <translation>Nalezena záloha</translation>
    </message>
    <message>
        <source>Choose robot type</source>
        <translation>Vybrat typ robota</translation>
    </message>
    <message>
        <source>Clear</source>
        <translation>Vyčistit</translation>
    </message>
    <message>
        <source>Clear current detection and continue</source>
        <translation>Vymazat aktuální detekci a pokračovat</translation>
    </message>
    <message>
        <source>Closes the robot session</source>
        <translation>Zavře relaci robota</translation>
    </message>
    <message>
        <source>Closing application</source>
        <translation>Zavírání aplikace</translation>
    </message>
    <message>
        <source>Commands</source>
        <translation>Příkazy</translation>
    </message>
    <message>
        <source>Connect</source>
        <translation>Připojit</translation>
    </message>
    <message>
        <source>Ctrl+N</source>
        <translation>Ctrl+N</translation>
    </message>
    <message>
        <source>Ctrl+O</source>
        <translation>Ctrl+O</translation>
    </message>
    <message>
        <source>Ctrl+S</source>
        <translation>Ctrl+S</translation>
    </message>
    <message>
        <source>Ctrl+Shift+S</source>
        <translation>Ctrl+Shift+S</translation>
    </message>
    <message>
        <source>Ctrl+Shift+Z</source>
        <translation>Ctrl+Shift+Z</translation>
    </message>
    <message>
        <source>Ctrl+X</source>
        <translation>Ctrl+X</translation>
    </message>
    <message>
        <source>Ctrl+Z</source>
        <translation>Ctrl+Z</translation>
    </message>
    <message>
        <source>New loop</source>
        <translation>Nový cyklus</translation>
    </message>
    <message>
        <source>Dark</source>
        <translation>Tmavý</translation>
    </message>
    <message>
        <source>Desktop</source>
        <translation>Lokální PC</translation>
    </message>
    <message>
        <source>Diagram</source>
        <translation>Diagram</translation>
    </message>
    <message>
        <source>Disconnect</source>
        <translation>Odpojit</translation>
    </message>
    <message>
        <source>Shall the loop's variable get the first item of the list now?

Then you can build and try what happens to each item. The list must be there already, so run the blocks before the loop first.</source>
        <translation>Má proměnná cyklu hned dostat první položku seznamu?

Pak můžete sestavit a vyzkoušet, co se s každou položkou stane. Seznam už musí existovat, proto nejdříve spusťte bloky před cyklem.</translation>
    </message>
    <message>
        <source>Do you want to load the backup file?</source>
        <translation>Chcete obnovit scénář ze zálohy?</translation>
    </message>
    <message>
        <source>Do you want to save changes?</source>
        <translation>Chcete uložit změny?</translation>
    </message>
    <message>
        <source>Edit Configuration</source>
        <translation>Upravit konfiguraci</translation>
    </message>
    <message>
        <source>En&amp;vironment</source>
        <translation>Pros&amp;tředí</translation>
    </message>
    <message>
        <source>Enable scheduled auto execution</source>
        <translation>Povolit automatické spouštění podle plánu</translation>
    </message>
    <message>
        <source>Environment</source>
        <translation>Prostředí</translation>
    </message>
    <message>
        <source>Export</source>
        <translation>Exportovat</translation>
    </message>
    <message>
        <source>Export as Python</source>
        <translation>Exportovat jako Python</translation>
    </message>
    <message>
        <source>File changed</source>
        <translation>Soubor byl změněn</translation>
    </message>
    <message>
        <source>Files</source>
        <translation>Soubory</translation>
    </message>
    <message>
        <source>Generate python code from current instruction list</source>
        <translation>Vygenerovat kód Pythonu z aktuálního seznamu příkazů</translation>
    </message>
    <message>
        <source>Light</source>
        <translation>Světlý</translation>
    </message>
    <message>
        <source>Load the backup and restore unsaved changes</source>
        <translation>Načíst zálohu a obnovit neuložené změny</translation>
    </message>
    <message>
        <source>Main Toolbar</source>
        <translation>Hlavní panel nástrojů</translation>
    </message>
    <message>
        <source>Manual</source>
        <translation>Manuál</translation>
    </message>
    <message>
        <source>New Project</source>
        <translation>Nový projekt</translation>
    </message>
    <message>
        <source>Connecting to the robot...</source>
        <translation>Připojování k robotovi...</translation>
    </message>
    <message>
        <source>No robot is currently open</source>
        <translation>Žádný robot není otevřen</translation>
    </message>
    <message>
        <source>Notifications</source>
        <translation>Oznámení</translation>
    </message>
    <message>
        <source>Open Project</source>
        <translation>Otevřít projekt</translation>
    </message>
    <message>
        <source>Open Secure Vault</source>
        <translation>Otevřít zabezpečený trezor</translation>
    </message>
    <message>
        <source>Open config folder</source>
        <translation>Otevřít složku s konfigurací</translation>
    </message>
    <message>
        <source>Open external log</source>
        <translation>Otevřít externí log</translation>
    </message>
    <message>
        <source>Please stop the execution to enable schedule mode</source>
        <translation>Pro zapnutí plánovaného režimu zastavte běh</translation>
    </message>
    <message>
        <source>Profile: {profile_name}</source>
        <translation>Profil: {profile_name}</translation>
    </message>
    <message>
        <source>Projects</source>
        <translation>Projekty</translation>
    </message>
    <message>
        <source>Question</source>
        <translation>Otázka</translation>
    </message>
    <message>
        <source>RDP</source>
        <translation>RDP</translation>
    </message>
    <message>
        <source>Recent
runs</source>
        <translation>Historie
běhů</translation>
    </message>
    <message>
        <source>Redo</source>
        <translation>Vpřed</translation>
    </message>
    <message>
        <source>Remove action</source>
        <translation>Odstranit akci</translation>
    </message>
    <message>
        <source>Replace</source>
        <translation>Nahradit</translation>
    </message>
    <message>
        <source>Restart required</source>
        <translation>Vyžadován restart</translation>
    </message>
    <message>
        <source>Restore previous session</source>
        <translation>Obnovit předchozí relaci</translation>
    </message>
    <message>
        <source>Robot</source>
        <translation>Robot</translation>
    </message>
    <message>
        <source>Robot is already running do you want to close it and start a new one?</source>
        <translation>Robot je již spuštěn, chcete jej zavřít a spustit nový?</translation>
    </message>
    <message>
        <source>Run</source>
        <translation>Spustit</translation>
    </message>
    <message>
        <source>Run selected or all commands</source>
        <translation>Spustit vybrané nebo všechny příkazy</translation>
    </message>
    <message>
        <source>Runs</source>
        <translation>Běhy</translation>
    </message>
    <message>
        <source>Save Project</source>
        <translation>Uložit projekt</translation>
    </message>
    <message>
        <source>Save Project As</source>
        <translation>Uložit projekt jako</translation>
    </message>
    <message>
        <source>Save changes</source>
        <translation>Uložit změny</translation>
    </message>
    <message>
        <source>Save under another name...</source>
        <translation>Uložit pod jiným názvem...</translation>
    </message>
    <message>
        <source>Scheduled</source>
        <translation>Naplánované</translation>
    </message>
    <message>
        <source>Scheduled scenarios</source>
        <translation>Naplánovnané běhy</translation>
    </message>
    <message>
        <source>Shift+E</source>
        <translation>Shift+E</translation>
    </message>
    <message>
        <source>Shift+R</source>
        <translation>Shift+R</translation>
    </message>
    <message>
        <source>Show Commands</source>
        <translation>Zobrazit příkazy</translation>
    </message>
    <message>
        <source>Start with the last saved version</source>
        <translation>Otevřít poslední uložený soubor</translation>
    </message>
    <message>
        <source>Stop</source>
        <translation>Zastavit</translation>
    </message>
    <message>
        <source>Stop execution</source>
        <translation>Zastavit běh</translation>
    </message>
    <message>
        <source>System</source>
        <translation>Systém</translation>
    </message>
    <message>
        <source>Tarvik</source>
        <translation>Tarvik</translation>
    </message>
    <message>
        <source>Tarvik Editor Report</source>
        <translation>Report aplikace Tarvik Editor</translation>
    </message>
    <message>
        <source>Tarvik {}| Project: {}</source>
        <translation>Tarvik {}| Projekt: {}</translation>
    </message>
    <message>
        <source>Teach robot</source>
        <translation>Učit robota</translation>
    </message>
    <message>
        <source>Teach robot on current screenshot</source>
        <translation>Učit robota na aktuálním snímku obrazovky</translation>
    </message>
    <message>
        <source>The project has unsaved changes. Do you want to save them?</source>
        <translation>Projekt má neuložené změny. Chcete je uložit?</translation>
    </message>
    <message>
        <source>Theme</source>
        <translation>Vzhled</translation>
    </message>
    <message>
        <source>There are unsaved changes. Are you sure you want to close the application without saving?</source>
        <translation>Máte neuložené změny. Opravdu chcete zavřít aplikaci bez uložení?</translation>
    </message>
    <message>
        <source>To Clipboard</source>
        <translation>Do schránky</translation>
    </message>
    <message>
        <source>To File</source>
        <translation>Do souboru</translation>
    </message>
    <message>
        <source>Undo</source>
        <translation>Zpět</translation>
    </message>
    <message>
        <source>Untitled</source>
        <translation>Bez názvu</translation>
    </message>
    <message>
        <source>Variables</source>
        <translation>Proměnné</translation>
    </message>
    <message>
        <source>Vault</source>
        <translation>Trezor</translation>
    </message>
    <message>
        <source>We found a file with unsaved changes from your last session. Do you want to restore it?</source>
        <translation>Našli jsme soubor s neuloženými změnami z vaší poslední relace. Chcete ho obnovit?</translation>
    </message>
    <message>
        <source>Web</source>
        <translation>Web</translation>
    </message>
    <message>
        <source>The robot is still working. Do you want to stop the run and disconnect?</source>
        <translation>Robot ještě pracuje. Chcete běh zastavit a odpojit se?</translation>
    </message>
    <message>
        <source>Do you want to disconnect the robot?</source>
        <translation>Chcete robota odpojit?</translation>
    </message>
    <message>
        <source>Your project has unsaved changes. Please save them before enabling schedule mode.</source>
        <translation>Váš projekt má neuložené změny. Před zapnutím plánovaného režimu je prosím uložte.</translation>
    </message>
    <message>
        <source>log directory (core)</source>
        <translation>složka s logy (core)</translation>
    </message>
    <message>
        <source>{file} is not a valid log directory/file or is corrupted</source>
        <translation>{file} není platný adresář/soubor logu nebo je poškozený</translation>
    </message>
    <message>
        <source>First apply or discard what you changed in the tab "AI text".</source>
        <translation>Nejprve použijte nebo zahoďte změny na kartě „AI text“.</translation>
    </message>
    <message>
        <source>In Auto Mode each scenario gets a robot of its own, so this one is disconnected first. Do you want to continue?</source>
        <translation>V automatickém režimu dostane každý scénář vlastního robota, proto se tento nejdříve odpojí. Chcete pokračovat?</translation>
    </message>
    <message>
        <source>Click on "Connect" to begin</source>
        <translation>Klikněte na „Připojit“ pro začátek</translation>
    </message>
</context>
<context>
    <name>Manual Dialog</name>
    <message>
        <source>Create {} action</source>
        <translation>Vytvořit akci {}</translation>
    </message>
</context>
<context>
    <name>ManualDialog</name>
    <message>
        <source>Shortcuts</source>
        <translation>Klávesové zkratky</translation>
    </message>
    <message>
        <source>Tarvik Manual</source>
        <translation>Příručka Tarvik</translation>
    </message>
</context>
<context>
    <name>ManualScheduleWidget</name>
    <message>
        <source>Enter a standard cron expression:</source>
        <translation>Zadejte standardní cron výraz:</translation>
    </message>
    <message>
        <source>Enter your manual schedule (cron expression or description).</source>
        <translation>Výraz Cron pro plánování (např. "0 0 * * *" pro denně o půlnoci).</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Cron nastavení</translation>
    </message>
    <message>
        <source>No manual schedule provided.</source>
        <translation>Není k dispozici žádný manuální rozvrh.</translation>
    </message>
    <message>
        <source>Schedule according to cron expression.</source>
        <translation>Plánovani podle Cron výrazu.</translation>
    </message>
</context>
<context>
    <name>MinutelyScheduleWidget</name>
    <message>
        <source>Every minute.</source>
        <translation>Každou minutu.</translation>
    </message>
    <message>
        <source>Every {} minutes.</source>
        <translation>Každých {} minut.</translation>
    </message>
    <message>
        <source>Every:</source>
        <translation>Každých:</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Minutové nastavení</translation>
    </message>
    <message>
        <source>Repeat every X minutes.</source>
        <translation>Opakovat každých X minut.</translation>
    </message>
    <message>
        <source>minute(s)</source>
        <translation>minut</translation>
    </message>
</context>
<context>
    <name>MissingVaultKeysDialog</name>
    <message>
        <source>Close without creating keys — a run that needs them asks for them first</source>
        <translation>Zavřít bez vytvoření klíčů — běh, který je potřebuje, se na ně nejdříve zeptá</translation>
    </message>
    <message>
        <source>Create all empty</source>
        <translation>Vytvořit vše prázdné</translation>
    </message>
    <message>
        <source>Create all missing keys with an empty value — fill them in via the Vault dialog</source>
        <translation>Vytvořit všechny chybějící klíče s prázdnou hodnotou — vyplňte je v dialogu trezoru</translation>
    </message>
    <message>
        <source>Import Vault</source>
        <translation>Importovat trezor</translation>
    </message>
    <message>
        <source>Import from .vault</source>
        <translation>Importovat z .vault</translation>
    </message>
    <message>
        <source>Key name</source>
        <translation>Název klíče</translation>
    </message>
    <message>
        <source>Load key names from a .vault file and create them with empty values</source>
        <translation>Načíst názvy klíčů ze souboru .vault a vytvořit je s prázdnými hodnotami</translation>
    </message>
    <message>
        <source>Missing Vault Secrets</source>
        <translation>Chybějící tajemství trezoru</translation>
    </message>
    <message>
        <source>Skip</source>
        <translation>Přeskočit</translation>
    </message>
    <message>
        <source>This project references &lt;b&gt;{count}&lt;/b&gt; vault secret(s) that are not present in your local vault. Add the missing keys below before running the project.</source>
        <translation>Tento projekt odkazuje na &lt;b&gt;{count}&lt;/b&gt; tajemství trezoru, která nejsou ve vašem lokálním trezoru. Přidejte chybějící klíče níže před spuštěním projektu.</translation>
    </message>
</context>
<context>
    <name>MonthlyScheduleWidget</name>
    <message>
        <source>April</source>
        <translation>Duben</translation>
    </message>
    <message>
        <source>August</source>
        <translation>Srpen</translation>
    </message>
    <message>
        <source>Day of month.</source>
        <translation>Den v měsíci.</translation>
    </message>
    <message>
        <source>Day of month:</source>
        <translation>Den v měsíci:</translation>
    </message>
    <message>
        <source>December</source>
        <translation>Prosinec</translation>
    </message>
    <message>
        <source>Every month on day {day} at {hour:02d}:{minute:02d}.</source>
        <translation>{day}. den každého měsíce v {hour:02d}:{minute:02d}.</translation>
    </message>
    <message>
        <source>February</source>
        <translation>Únor</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Měsíční nastavení</translation>
    </message>
    <message>
        <source>In {months} on day {day} at {hour:02d}:{minute:02d}.</source>
        <translation>{day}. den v {months} v {hour:02d}:{minute:02d}.</translation>
    </message>
    <message>
        <source>January</source>
        <translation>Leden</translation>
    </message>
    <message>
        <source>July</source>
        <translation>Červenec</translation>
    </message>
    <message>
        <source>June</source>
        <translation>Červen</translation>
    </message>
    <message>
        <source>March</source>
        <translation>Březen</translation>
    </message>
    <message>
        <source>May</source>
        <translation>Květen</translation>
    </message>
    <message>
        <source>November</source>
        <translation>Listopad</translation>
    </message>
    <message>
        <source>October</source>
        <translation>Říjen</translation>
    </message>
    <message>
        <source>Run on Months</source>
        <translation>Spustit v měsících</translation>
    </message>
    <message>
        <source>September</source>
        <translation>Září</translation>
    </message>
    <message>
        <source>Start time:</source>
        <translation>Čas spuštění:</translation>
    </message>
    <message>
        <source>Time to run the task.</source>
        <translation>Čas spuštění úkolu.</translation>
    </message>
</context>
<context>
    <name>MouseMoveAction</name>
    <message>
        <source>To</source>
        <translation>Na</translation>
    </message>
</context>
<context>
    <name>MoveEmail</name>
    <message>
        <source>Account</source>
        <translation>Účet</translation>
    </message>
    <message>
        <source>Destination</source>
        <translation>Cíl</translation>
    </message>
    <message>
        <source>Destination Folder cannot be empty</source>
        <translation>Cílová složka nesmí být prázdná</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Proměnná s emailovou zprávou nesmí být prázdná</translation>
    </message>
    <message>
        <source>Email UUID cannot be empty</source>
        <translation>UUID emailu nesmí být prázdné</translation>
    </message>
    <message>
        <source>Source</source>
        <translation>Zdroj</translation>
    </message>
    <message>
        <source>Source Folder cannot be empty</source>
        <translation>Zdrojová složka nesmí být prázdná</translation>
    </message>
</context>
<context>
    <name>MoveFileAction</name>
    <message>
        <source>Dest</source>
        <translation>Cíl</translation>
    </message>
    <message>
        <source>Source</source>
        <translation>Zdroj</translation>
    </message>
</context>
<context>
    <name>NotificationListWidget</name>
    <message>
        <source>Clean notifications</source>
        <translation>Vyčistit oznámení</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formulář</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Zpráva</translation>
    </message>
    <message>
        <source>Notifications</source>
        <translation>Oznámení</translation>
    </message>
    <message>
        <source>Preview Report</source>
        <translation>Náhled reportu</translation>
    </message>
    <message>
        <source>Render the notification list as HTML email report</source>
        <translation>Vykreslí seznam oznámení jako HTML emailový report</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
</context>
<context>
    <name>NotifierMessageAction</name>
    <message>
        <source>Message</source>
        <translation>Zpráva</translation>
    </message>
    <message>
        <source>Message cannot be empty</source>
        <translation>Zpráva nesmí být prázdná</translation>
    </message>
    <message>
        <source>Section</source>
        <translation>Sekce</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Typ</translation>
    </message>
</context>
<context>
    <name>NotifierSendReportAction</name>
    <message>
        <source>Account</source>
        <translation>Účet</translation>
    </message>
    <message>
        <source>Recipients</source>
        <translation>Příjemci</translation>
    </message>
    <message>
        <source>Subject</source>
        <translation>Předmět</translation>
    </message>
</context>
<context>
    <name>OpenFolderAction</name>
    <message>
        <source>Dir</source>
        <translation>Složka</translation>
    </message>
</context>
<context>
    <name>ProcessInvoiceAction</name>
    <message>
        <source>File</source>
        <translation>Soubor</translation>
    </message>
    <message>
        <source>PDF file path is required</source>
        <translation>Chybí cesta k souboru PDF</translation>
    </message>
    <message>
        <source>Variable name is required</source>
        <translation>Chybí název proměnné</translation>
    </message>
</context>
<context>
    <name>ProjectView</name>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p align="center"&gt;&lt;span style=" font-size:14pt;"&gt;Select a project from the recent files list&lt;/span&gt;&lt;/p&gt;&lt;p align="center"&gt;&lt;span style=" font-size:14pt;"&gt;or create a new project to get started.&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p align="center"&gt;&lt;span style=" font-size:14pt;"&gt;Vyberte projekt ze seznamu posledních souborů&lt;/span&gt;&lt;/p&gt;&lt;p align="center"&gt;&lt;span style=" font-size:14pt;"&gt;nebo vytvořte nový projekt.&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:11pt; font-weight:700;"&gt;Project Details&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:11pt; font-weight:700;"&gt;Podrobnosti projektu&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:11pt; font-weight:700;"&gt;Recent Files&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</source>
        <translation>&lt;html&gt;&lt;head/&gt;&lt;body&gt;&lt;p&gt;&lt;span style=" font-size:11pt; font-weight:700;"&gt;Poslední soubory&lt;/span&gt;&lt;/p&gt;&lt;/body&gt;&lt;/html&gt;</translation>
    </message>
    <message>
        <source>New Project</source>
        <translation>Nový projekt</translation>
    </message>
    <message>
        <source>Open Project</source>
        <translation>Otevřít projekt</translation>
    </message>
    <message>
        <source>Projects</source>
        <translation>Projekty</translation>
    </message>
    <message>
        <source>Refresh recent files list</source>
        <translation>Obnovit seznam posledních souborů</translation>
    </message>
    <message>
        <source>Reload</source>
        <translation>Obnovit</translation>
    </message>
</context>
<context>
    <name>PromptEditor</name>
    <message>
        <source>...</source>
        <translation>...</translation>
    </message>
    <message>
        <source>0/2048</source>
        <translation>0/2048</translation>
    </message>
    <message>
        <source>1. Open chrome.exe at location....
2. Type url 'https://www.example.com'
3. Type text 'example.com', press Enter
4. …</source>
        <translation>1. Otevři chrome.exe v umístění....
2. Napiš url 'https://www.example.com'
3. Napiš text 'example.com', stiskni Enter
4. …</translation>
    </message>
    <message>
        <source>Clear prompt</source>
        <translation>Vymazat příkaz</translation>
    </message>
</context>
<context>
    <name>PythonCodeEditor</name>
    <message>
        <source>Load File</source>
        <translation>Načíst soubor</translation>
    </message>
    <message>
        <source>Open File</source>
        <translation>Otevřít soubor</translation>
    </message>
    <message>
        <source>Reset to default</source>
        <translation>Obnovit výchozí stav</translation>
    </message>
</context>
<context>
    <name>PythonTypeNames</name>
    <message>
        <source>Decimal</source>
        <translation>desetinné číslo</translation>
    </message>
    <message>
        <source>NoneType</source>
        <translation>Nic</translation>
    </message>
    <message>
        <source>bool</source>
        <translation>logická hodnota</translation>
    </message>
    <message>
        <source>dict</source>
        <translation>klíč-hodnota</translation>
    </message>
    <message>
        <source>float</source>
        <translation>desetinné číslo</translation>
    </message>
    <message>
        <source>int</source>
        <translation>celé číslo</translation>
    </message>
    <message>
        <source>list</source>
        <translation>seznam</translation>
    </message>
    <message>
        <source>str</source>
        <translation>text</translation>
    </message>
</context>
<context>
    <name>RDPGetFileFromMachine</name>
    <message>
        <source>No local directory selected.</source>
        <translation>Nebyla vybrána lokální složka.</translation>
    </message>
    <message>
        <source>No remote file selected.</source>
        <translation>Nebyl vybrán vzdálený soubor.</translation>
    </message>
</context>
<context>
    <name>RDPOpenUrl</name>
    <message>
        <source>URL</source>
        <translation>URL</translation>
    </message>
</context>
<context>
    <name>RDPTransferToMachine</name>
    <message>
        <source>Local shared folder is not set!</source>
        <translation>Není nastavená lokální sdílená složka!</translation>
    </message>
    <message>
        <source>No local file selected.</source>
        <translation>Nebyl vybrán lokální soubor.</translation>
    </message>
    <message>
        <source>No remote directory selected.</source>
        <translation>Nebyla vybrána vzdálená složka.</translation>
    </message>
    <message>
        <source>Remote shared folder is not set!</source>
        <translation>Není nastavená vzdálená sdílená složka!</translation>
    </message>
    <message>
        <source>Robot instance is not a RDP Robot!</source>
        <translation>Instance robota neni typu RDP!</translation>
    </message>
    <message>
        <source>Unknown transfer type!</source>
        <translation>Neznámý typ odeslání!</translation>
    </message>
</context>
<context>
    <name>RecentRunsWidget</name>
    <message>
        <source>Recent Runs</source>
        <translation>Historie běhů</translation>
    </message>
    <message>
        <source>Reload</source>
        <translation>Obnovit</translation>
    </message>
    <message>
        <source>Reload Runs</source>
        <translation>Obnovit běhy</translation>
    </message>
    <message>
        <source>Runs</source>
        <translation>Běhy</translation>
    </message>
</context>
<context>
    <name>RemoveFileAction</name>
    <message>
        <source>File</source>
        <translation>Soubor</translation>
    </message>
    <message>
        <source>There is no path of what to remove.</source>
        <translation>Chybí cesta k tomu, co se má odstranit.</translation>
    </message>
</context>
<context>
    <name>ReportLanguage</name>
    <message>
        <source>Czech</source>
        <translation>Čeština</translation>
    </message>
    <message>
        <source>English</source>
        <translation>Angličtina</translation>
    </message>
    <message>
        <source>German</source>
        <translation>Němčina</translation>
    </message>
    <message>
        <source>Slovak</source>
        <translation>Slovenština</translation>
    </message>
</context>
<context>
    <name>ReportPreviewDialog</name>
    <message>
        <source>Failed to render report preview: {0}</source>
        <translation>Nepodařilo se vykreslit náhled reportu: {0}</translation>
    </message>
    <message>
        <source>HTML preview</source>
        <translation>Náhled HTML</translation>
    </message>
    <message>
        <source>No notifications yet. Run the scenario or add 'Add Message' actions to see the report here.</source>
        <translation>Zatím žádná oznámení. Spusť scénář nebo přidej akce 'Add Message', abys tu viděl report.</translation>
    </message>
    <message>
        <source>Open in browser</source>
        <translation>Otevřít v prohlížeči</translation>
    </message>
    <message>
        <source>Plain text</source>
        <translation>Prostý text</translation>
    </message>
    <message>
        <source>Report Preview</source>
        <translation>Náhled reportu</translation>
    </message>
    <message>
        <source>Save the HTML report to a temp file and open it in your default browser (useful for copying / printing).</source>
        <translation>Uložit HTML report do dočasného souboru a otevřít jej ve výchozím prohlížeči (užitečné pro kopírování / tisk).</translation>
    </message>
    <message>
        <source>{total} messages in {sections} sections</source>
        <translation>{total} zpráv v {sections} sekcích</translation>
    </message>
</context>
<context>
    <name>RightClick</name>
    <message>
        <source>On</source>
        <translation>Na</translation>
    </message>
</context>
<context>
    <name>RunDataModel</name>
    <message>
        <source>Project Name</source>
        <translation>Název projektu</translation>
    </message>
    <message>
        <source>Timestamp</source>
        <translation>Časové razítko</translation>
    </message>
</context>
<context>
    <name>RunDetailWidget</name>
    <message>
        <source>No selected run data</source>
        <translation>Nebyla nalezena data o běhu</translation>
    </message>
    <message>
        <source>Run Details</source>
        <translation>Podrobnosti běhu</translation>
    </message>
    <message>
        <source>This scenario is scheduled to be run at</source>
        <translation>Tento scénář bude spuštěn v</translation>
    </message>
</context>
<context>
    <name>RunsDataModel</name>
    <message>
        <source>Execution Mode</source>
        <translation>Mód spuštění</translation>
    </message>
    <message>
        <source>Status</source>
        <translation>Stav</translation>
    </message>
</context>
<context>
    <name>ScenarioEndStatus</name>
    <message>
        <source>Cancelled</source>
        <translation>Zrušen</translation>
    </message>
    <message>
        <source>Cancelled - Force quit</source>
        <translation>Zrušen - Vynucené ukončení</translation>
    </message>
    <message>
        <source>Corrupted</source>
        <translation>Poškozený</translation>
    </message>
    <message>
        <source>Failure</source>
        <translation>Neúspěšný</translation>
    </message>
    <message>
        <source>Success</source>
        <translation>Úspěšný</translation>
    </message>
    <message>
        <source>Success - retried after exception</source>
        <translation>Úspěšný - Výjimka opakována</translation>
    </message>
</context>
<context>
    <name>ScenarioExecutionMode</name>
    <message>
        <source>Manual</source>
        <translation>Manuální</translation>
    </message>
    <message>
        <source>Scheduled</source>
        <translation>Naplánovaný</translation>
    </message>
</context>
<context>
    <name>ScenarioPromptWidget</name>
    <message>
        <source> actions</source>
        <translation> akcí</translation>
    </message>
    <message>
        <source> s</source>
        <translation> s</translation>
    </message>
    <message>
        <source>+{0} new</source>
        <translation>+{0} nových</translation>
    </message>
    <message>
        <source>AI unavailable — click "Connect" first.</source>
        <translation>AI není dostupná — nejprve klikněte na „Připojit“.</translation>
    </message>
    <message>
        <source>All</source>
        <translation>Vše</translation>
    </message>
    <message>
        <source>Apply</source>
        <translation>Použít</translation>
    </message>
    <message>
        <source>Auto delay:</source>
        <translation>Automatická prodleva:</translation>
    </message>
    <message>
        <source>Auto mode</source>
        <translation>Automatický režim</translation>
    </message>
    <message>
        <source>Auto-focus</source>
        <translation>Automatické zaměření</translation>
    </message>
    <message>
        <source>Automatically sync and apply changes without clicking buttons.</source>
        <translation>Automaticky synchronizovat a použít změny bez klikání na tlačítka.</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Zrušit</translation>
    </message>
    <message>
        <source>Context:</source>
        <translation>Kontext:</translation>
    </message>
    <message>
        <source>Debug</source>
        <translation>Debug</translation>
    </message>
    <message>
        <source>Debug log…</source>
        <translation>Debug log…</translation>
    </message>
    <message>
        <source>Delay before auto-sync triggers</source>
        <translation>Prodleva před automatickou synchronizací</translation>
    </message>
    <message>
        <source>Discard</source>
        <translation>Zahodit</translation>
    </message>
    <message>
        <source>Discard text changes</source>
        <translation>Zahodit změny textu</translation>
    </message>
    <message>
        <source>Discard tree changes</source>
        <translation>Zahodit změny stromu</translation>
    </message>
    <message>
        <source>Display preferences and AI options</source>
        <translation>Nastavení zobrazení a možnosti AI</translation>
    </message>
    <message>
        <source>Error: {}</source>
        <translation>Chyba: {}</translation>
    </message>
    <message>
        <source>Execute the whole scenario from the start</source>
        <translation>Spustit celý scénář od začátku</translation>
    </message>
    <message>
        <source>Fetch descriptions</source>
        <translation>Načíst popisy</translation>
    </message>
    <message>
        <source>Highlight which actions are included in the AI context window.</source>
        <translation>Zvýraznit akce zahrnuté v kontextovém okně AI.</translation>
    </message>
    <message>
        <source>Inspector</source>
        <translation>Inspektor</translation>
    </message>
    <message>
        <source>No changes</source>
        <translation>Žádné změny</translation>
    </message>
    <message>
        <source>Preview changes</source>
        <translation>Náhled změn</translation>
    </message>
    <message>
        <source>Preview: {0} — Apply / Discard</source>
        <translation>Náhled: {0} — Použít / Zahodit</translation>
    </message>
    <message>
        <source>Processing…</source>
        <translation>Zpracování…</translation>
    </message>
    <message>
        <source>Render low-level technical detail under each action.</source>
        <translation>Zobrazit technické podrobnosti pod každou akcí.</translation>
    </message>
    <message>
        <source>Run all</source>
        <translation>Spustit vše</translation>
    </message>
    <message>
        <source>Send only the changed sections to the AI instead of the whole scenario.</source>
        <translation>Odeslat AI pouze změněné sekce místo celého scénáře.</translation>
    </message>
    <message>
        <source>Settings</source>
        <translation>Nastavení</translation>
    </message>
    <message>
        <source>Show context</source>
        <translation>Zobrazit kontext</translation>
    </message>
    <message>
        <source>Show details</source>
        <translation>Zobrazit podrobnosti</translation>
    </message>
    <message>
        <source>Show or hide the side panel with the selected action's details</source>
        <translation>Zobrazit nebo skrýt postranní panel s podrobnostmi vybrané akce</translation>
    </message>
    <message>
        <source>Sync from tree</source>
        <translation>Synchronizovat ze stromu</translation>
    </message>
    <message>
        <source>Text edited — auto-send in {0}s…</source>
        <translation>Text upraven — automatické odeslání za {0} s…</translation>
    </message>
    <message>
        <source>Text edited — preview or discard.</source>
        <translation>Text upraven — zobrazte náhled nebo zahoďte.</translation>
    </message>
    <message>
        <source>The AI returned no changes to apply.</source>
        <translation>AI nevrátila žádné změny k použití.</translation>
    </message>
    <message>
        <source>The AI service described no action. The log tells why.</source>
        <translation>Služba AI nepopsala žádnou akci. Důvod najdete v protokolu.</translation>
    </message>
    <message>
        <source>Tree changed — auto-sync in {0}s…</source>
        <translation>Strom změněn — automatická synchronizace za {0} s…</translation>
    </message>
    <message>
        <source>Tree changed — sync or discard.</source>
        <translation>Strom změněn — synchronizujte nebo zahoďte.</translation>
    </message>
    <message>
        <source>~{0} updated</source>
        <translation>~{0} upravených</translation>
    </message>
    <message>
        <source>−{0} deleted</source>
        <translation>−{0} smazaných</translation>
    </message>
</context>
<context>
    <name>ScenarioRunStatus</name>
    <message>
        <source>Completed</source>
        <translation>Dokončený</translation>
    </message>
    <message>
        <source>Failed</source>
        <translation>Neúspěch</translation>
    </message>
    <message>
        <source>Pending</source>
        <translation>Čeká na spuštění</translation>
    </message>
    <message>
        <source>Running</source>
        <translation>Beží</translation>
    </message>
    <message>
        <source>Scenario failed</source>
        <translation>Scénář selhal</translation>
    </message>
    <message>
        <source>Scenario is pending to run. It will be executed as soon as possible</source>
        <translation>Scénář čeká na spuštění. Bude spuštěn co nejdříve</translation>
    </message>
    <message>
        <source>Scenario is running</source>
        <translation>Scénář běží</translation>
    </message>
    <message>
        <source>Scenario is scheduled to run</source>
        <translation>Scénář je naplánovaný na běh</translation>
    </message>
    <message>
        <source>Scenario was completed successfully</source>
        <translation>Scénář byl úspěšně dokončen</translation>
    </message>
    <message>
        <source>Scenario was skipped because the same scenario is already running</source>
        <translation>Scénář byl přeskočen, protože stejný scénář již běží</translation>
    </message>
    <message>
        <source>Scheduled</source>
        <translation>Naplánován</translation>
    </message>
    <message>
        <source>Skipped</source>
        <translation>Přeskočeno</translation>
    </message>
    <message>
        <source>Stopping...</source>
        <translation>Zastavuje se...</translation>
    </message>
    <message>
        <source>Stopped</source>
        <translation>Zastaveno</translation>
    </message>
    <message>
        <source>The present block is brought to an end</source>
        <translation>Aktuální blok se dokončuje</translation>
    </message>
    <message>
        <source>The user has stopped the scenario</source>
        <translation>Uživatel scénář zastavil</translation>
    </message>
</context>
<context>
    <name>ScenarioSettingsDialog</name>
    <message>
        <source>Active:</source>
        <translation>Aktivní:</translation>
    </message>
    <message>
        <source>Animation Timeout</source>
        <translation>Časový limit pro animaci</translation>
    </message>
    <message>
        <source>Daily</source>
        <translation>Denně</translation>
    </message>
    <message>
        <source>Date and time format</source>
        <translation>Formát datum a čas</translation>
    </message>
    <message>
        <source>Date format</source>
        <translation>Formát datum</translation>
    </message>
    <message>
        <source>Decimal format</source>
        <translation>Formát desetinných čísel</translation>
    </message>
    <message>
        <source>Enable automatic execution of this scenario based on schedule</source>
        <translation>Povolení automatického provádění tohoto scénáře na základě plánu</translation>
    </message>
    <message>
        <source>Error: This computer has no run profile '{}'. Select another one to be able to schedule this scenario!</source>
        <translation>Chyba: Tento počítač nemá profil spuštění '{}'. Chcete-li tento scénář naplánovat, vyberte jiný!</translation>
    </message>
    <message>
        <source>Error: You have to select a run profile to be able to schedule this scenario!</source>
        <translation>Chyba: Musíte mít vybraný profil, aby se mohl naplánovat tento scénář!</translation>
    </message>
    <message>
        <source>Execution</source>
        <translation>Spouštění</translation>
    </message>
    <message>
        <source>Find Timeout</source>
        <translation>Časový limit pro vyhledání</translation>
    </message>
    <message>
        <source>Hourly</source>
        <translation>Po hodinách</translation>
    </message>
    <message>
        <source>Invalid settings. Please correct the following errors:
{}</source>
        <translation>Neplatné nastavení. Prosíme opravte následující chyby:
{}</translation>
    </message>
    <message>
        <source>Locale Name</source>
        <translation>Jazyk a země</translation>
    </message>
    <message>
        <source>Localization</source>
        <translation>Lokalizace</translation>
    </message>
    <message>
        <source>Manual</source>
        <translation>Ručně</translation>
    </message>
    <message>
        <source>Minutely</source>
        <translation>Po minutách</translation>
    </message>
    <message>
        <source>Monthly</source>
        <translation>Měsíčně</translation>
    </message>
    <message>
        <source>Profile:</source>
        <translation>Profil:</translation>
    </message>
    <message>
        <source>Run automatically according to schedule</source>
        <translation>Automatické spouštění podle plánu</translation>
    </message>
    <message>
        <source>Scenario Settings</source>
        <translation>Nastavení scénáře</translation>
    </message>
    <message>
        <source>Schedule description will appear here.</source>
        <translation>Popis rozvrhu se zobrazí zde.</translation>
    </message>
    <message>
        <source>Schedule type:</source>
        <translation>Typ plánování:</translation>
    </message>
    <message>
        <source>Scheduling</source>
        <translation>Plánování</translation>
    </message>
    <message>
        <source>Select profile to use for running this scenario</source>
        <translation>Vyberte profil, který chcete použít pro spuštění tohoto scénáře</translation>
    </message>
    <message>
        <source>Time zone:</source>
        <translation>Časové pásmo:</translation>
    </message>
    <message>
        <source>Weekly</source>
        <translation>Týdně</translation>
    </message>
</context>
<context>
    <name>ScopedAIPromptDialog</name>
    <message>
        <source>AI Prompt — {n} action(s) selected</source>
        <translation>AI prompt — vybráno akcí: {n}</translation>
    </message>
    <message>
        <source>Cancel</source>
        <translation>Zrušit</translation>
    </message>
    <message>
        <source>Describe what to change in the selected action(s):</source>
        <translation>Popište, co změnit ve vybraných akcích:</translation>
    </message>
    <message>
        <source>Error: {}</source>
        <translation>Chyba: {}</translation>
    </message>
    <message>
        <source>Send</source>
        <translation>Odeslat</translation>
    </message>
    <message>
        <source>e.g. Change the typed text to 'hello world'</source>
        <translation>např. Změň zadaný text na „hello world“</translation>
    </message>
    <message>
        <source>Stop</source>
        <translation>Zastavit</translation>
    </message>
    <message>
        <source>Processing…</source>
        <translation>Zpracovává se…</translation>
    </message>
</context>
<context>
    <name>ScreenElementView</name>
    <message>
        <source>Reset Offset</source>
        <translation>Vynulování posunu</translation>
    </message>
</context>
<context>
    <name>ScreenFrame</name>
    <message>
        <source>Add New Box</source>
        <translation>Přidat nový box</translation>
    </message>
    <message>
        <source>Clear Elements</source>
        <translation>Vymazání prvků</translation>
    </message>
    <message>
        <source>Disable remote control</source>
        <translation>Vypnout vzdálené ovládání</translation>
    </message>
    <message>
        <source>Enable live control</source>
        <translation>Povolit živé ovládání</translation>
    </message>
    <message>
        <source>Enable remote control</source>
        <translation>Povolit vzdálené ovládání</translation>
    </message>
    <message>
        <source>Fit to View</source>
        <translation>Přizpůsobit oknu</translation>
    </message>
    <message>
        <source>Live control</source>
        <translation>Živé ovládání</translation>
    </message>
    <message>
        <source>Screen Frame</source>
        <translation>Rám obrazovky</translation>
    </message>
    <message>
        <source>Show hidden boxes</source>
        <translation>Zobrazit skrytá pole</translation>
    </message>
    <message>
        <source>Still waiting for the recognition server. '{}' ends this.</source>
        <translation>Stále se čeká na rozpoznávací server. „{}“ čekání ukončí.</translation>
    </message>
    <message>
        <source>Teach robot</source>
        <translation>Učit robota</translation>
    </message>
    <message>
        <source>Zoom In</source>
        <translation>Přiblížení</translation>
    </message>
    <message>
        <source>Zoom Out</source>
        <translation>Oddálení</translation>
    </message>
</context>
<context>
    <name>ScreenViewScene</name>
    <message>
        <source>Create box</source>
        <translation>Přidat box</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Smazat</translation>
    </message>
    <message>
        <source>Hide</source>
        <translation>Skrýt</translation>
    </message>
    <message>
        <source>Set as reference</source>
        <translation>Nastavit jako referenci</translation>
    </message>
    <message>
        <source>Unset as reference</source>
        <translation>Zrušit nastavení reference</translation>
    </message>
</context>
<context>
    <name>ScrollAction</name>
    <message>
        <source>Scroll down</source>
        <translation>Skrolovat dolů</translation>
    </message>
    <message>
        <source>Scroll up</source>
        <translation>Skrolovat nahoru</translation>
    </message>
    <message>
        <source>To</source>
        <translation>K</translation>
    </message>
</context>
<context>
    <name>ScrollUntilAction</name>
    <message>
        <source>Until is seen</source>
        <translation>Dokud není vidět</translation>
    </message>
</context>
<context>
    <name>SendEmail</name>
    <message>
        <source>Account</source>
        <translation>Účet</translation>
    </message>
    <message>
        <source>Message</source>
        <translation>Zpráva</translation>
    </message>
    <message>
        <source>Message cannot be empty</source>
        <translation>Zpráva nesmí být prázdná</translation>
    </message>
</context>
<context>
    <name>SendSlackMessage</name>
    <message>
        <source>Message</source>
        <translation>Zpráva</translation>
    </message>
</context>
<context>
    <name>SendTeamsMessage</name>
    <message>
        <source>Message</source>
        <translation>Zpráva</translation>
    </message>
</context>
<context>
    <name>SetEmailSeen</name>
    <message>
        <source>Account</source>
        <translation>Účet</translation>
    </message>
    <message>
        <source>Email Message variable cannot be empty</source>
        <translation>Proměnná s emailovou zprávou nesmí být prázdná</translation>
    </message>
    <message>
        <source>Seen</source>
        <translation>Přečteno</translation>
    </message>
    <message>
        <source>Yes</source>
        <translation>Ano</translation>
    </message>
    <message>
        <source>No</source>
        <translation>Ne</translation>
    </message>
</context>
<context>
    <name>SettingsDialog</name>
    <message>
        <source>API Key</source>
        <translation>API klíč</translation>
    </message>
    <message>
        <source>API URL</source>
        <translation>Adresa api</translation>
    </message>
    <message>
        <source>Always</source>
        <translation>Vždy</translation>
    </message>
    <message>
        <source>Always show additional options</source>
        <translation>Vždy zobrazit pokročilá nastavení</translation>
    </message>
    <message>
        <source>Ask</source>
        <translation>Zeptat se</translation>
    </message>
    <message>
        <source>Give the variable of a new loop its first item</source>
        <translation>Dát proměnné nového cyklu první položku</translation>
    </message>
    <message>
        <source>Button text visibility</source>
        <translation>Viditelnost textu u tlačítek</translation>
    </message>
    <message>
        <source>CRITICAL</source>
        <translation>CRITICAL</translation>
    </message>
    <message>
        <source>Category</source>
        <translation>Kategorie</translation>
    </message>
    <message>
        <source>Changes made in these category will require application restart</source>
        <translation>Změny provedené v této kategorii budou vyžadovat restart aplikace</translation>
    </message>
    <message>
        <source>Chromedriver Path</source>
        <translation>Cesta k chromedriveru</translation>
    </message>
    <message>
        <source>Client ID</source>
        <translation>ID klienta</translation>
    </message>
    <message>
        <source>Credentials</source>
        <translation>Přihlašovací údaje</translation>
    </message>
    <message>
        <source>DEBUG</source>
        <translation>DEBUG</translation>
    </message>
    <message>
        <source>Default Animation Timeout</source>
        <translation>Výchozí časový limit pro animaci</translation>
    </message>
    <message>
        <source>Default Find Timeout</source>
        <translation>Výchozí časový limit pro vyhledání</translation>
    </message>
    <message>
        <source>Default Project Folder:</source>
        <translation>Výchozí složka projektu:</translation>
    </message>
    <message>
        <source>Default date and time format</source>
        <translation>Výchozí formát datum a čas</translation>
    </message>
    <message>
        <source>Default date format</source>
        <translation>Výchozí formát datum</translation>
    </message>
    <message>
        <source>Default decimal format</source>
        <translation>Výchozí formát desetinných čísel</translation>
    </message>
    <message>
        <source>Default scenario locale</source>
        <translation>Výchozí jazyk a země scénáře</translation>
    </message>
    <message>
        <source>Default wait after each action</source>
        <translation>Výchozí čekání po každé akci</translation>
    </message>
    <message>
        <source>ERROR</source>
        <translation>ERROR</translation>
    </message>
    <message>
        <source>Enable Cache</source>
        <translation>Povolit mezipaměť</translation>
    </message>
    <message>
        <source>General</source>
        <translation>Obecné</translation>
    </message>
    <message>
        <source>INFO</source>
        <translation>INFO</translation>
    </message>
    <message>
        <source>Language</source>
        <translation>Jazyk</translation>
    </message>
    <message>
        <source>Logging Level</source>
        <translation>Úroveň logování</translation>
    </message>
    <message>
        <source>Max cache</source>
        <translation>Max. mezipaměť</translation>
    </message>
    <message>
        <source>Never</source>
        <translation>Nikdy</translation>
    </message>
    <message>
        <source>Other</source>
        <translation>Ostatní</translation>
    </message>
    <message>
        <source>Settings</source>
        <translation>Nastavení</translation>
    </message>
    <message>
        <source>Tarvik</source>
        <translation>Tarvik</translation>
    </message>
    <message>
        <source>Test Credentials</source>
        <translation>Otestovat přihlášení</translation>
    </message>
    <message>
        <source>Theme</source>
        <translation>Vzhled</translation>
    </message>
    <message>
        <source>Vision Server</source>
        <translation>Rozpoznávací server</translation>
    </message>
    <message>
        <source>WARNING</source>
        <translation>WARNING</translation>
    </message>
</context>
<context>
    <name>SettingsWindow</name>
    <message>
        <source>Connection successful</source>
        <translation>Připojení bylo úspěšné</translation>
    </message>
    <message>
        <source>Dark</source>
        <translation>Tmavý</translation>
    </message>
    <message>
        <source>General</source>
        <translation>Obecné</translation>
    </message>
    <message>
        <source>Icon and text</source>
        <translation>Ikona i text</translation>
    </message>
    <message>
        <source>Icon only</source>
        <translation>Pouze ikony</translation>
    </message>
    <message>
        <source>Light</source>
        <translation>Světlý</translation>
    </message>
    <message>
        <source>Please type in your credentials</source>
        <translation>Zadejte prosím své přihlašovací údaje</translation>
    </message>
    <message>
        <source>System</source>
        <translation>Systém</translation>
    </message>
    <message>
        <source>Testing connection</source>
        <translation>Testování připojení</translation>
    </message>
    <message>
        <source>Text only</source>
        <translation>Pouze text</translation>
    </message>
</context>
<context>
    <name>SetWorkingAreaAction</name>
    <message>
        <source>Set Working Area</source>
        <translation>Nastavit pracovní oblast</translation>
    </message>
    <message>
        <source>With Working Area</source>
        <translation>V pracovní oblastí</translation>
    </message>
</context>
<context>
    <name>SleepAction</name>
    <message>
        <source>Sleep({} s)</source>
        <translation>Pauza({} s)</translation>
    </message>
</context>
<context>
    <name>SQLDriverWidget</name>
    <message>
        <source>Database not showing up? Install ODBC Driver for the database you want to use.</source>
        <translation>Databáze se nezobrazuje? Nainstalujte ovladač ODBC pro databázi, kterou chcete používat.</translation>
    </message>
    <message>
        <source>Invalid driver {}. Install it here, or choose another one.</source>
        <translation>Neplatný ovladač {}. Nainstalujte jej zde, nebo vyberte jiný.</translation>
    </message>
</context>
<context>
    <name>TarvikReaderAction</name>
    <message>
        <source>File</source>
        <translation>Soubor</translation>
    </message>
    <message>
        <source>PDF file path is required</source>
        <translation>Chybí cesta k souboru PDF</translation>
    </message>
    <message>
        <source>Variable name is required</source>
        <translation>Chybí název proměnné</translation>
    </message>
</context>
<context>
    <name>TarvikVerifyHandler</name>
    <message>
        <source>Connection failed: {0!s}</source>
        <translation>Připojení selhalo: {0!s}</translation>
    </message>
    <message>
        <source>Connection successful</source>
        <translation>Připojení bylo úspěšné</translation>
    </message>
    <message>
        <source>Testing connection...</source>
        <translation>Zkouším připojení...</translation>
    </message>
    <message>
        <source>The connection timed out. A firewall may be blocking the access to the cloud API; {documentation} describes what to do.</source>
        <translation>Časový limit připojení vypršel. Přístup ke cloudovému API možná blokuje firewall; řešení popisuje {documentation}.</translation>
    </message>
</context>
<context>
    <name>TransferFileType</name>
    <message>
        <source>To clipboard only</source>
        <translation>Pouze do schránky</translation>
    </message>
    <message>
        <source>Via clipboard</source>
        <translation>Přes schránku</translation>
    </message>
    <message>
        <source>Via shared folder</source>
        <translation>Přes sdílenou složku</translation>
    </message>
</context>
<context>
    <name>TypeText</name>
    <message>
        <source>To</source>
        <translation>Do</translation>
    </message>
    <message>
        <source>Type</source>
        <translation>Piš</translation>
    </message>
</context>
<context>
    <name>UnifiedLogDetailWindow</name>
    <message>
        <source>External log:</source>
        <translation>Externí log:</translation>
    </message>
    <message>
        <source>Log:</source>
        <translation>Log:</translation>
    </message>
    <message>
        <source>Unknown</source>
        <translation>Neznámé</translation>
    </message>
</context>
<context>
    <name>VariableAssignWidget</name>
    <message>
        <source>A variable with this name already exists.</source>
        <translation>Proměnná s tímto názvem již existuje.</translation>
    </message>
    <message>
        <source>Confirm</source>
        <translation>Potvrdit</translation>
    </message>
    <message>
        <source>Invalid variable name. Use letters, digits, and underscores; must not start with a digit or be a Python keyword.</source>
        <translation>Neplatný název proměnné. Použijte písmena, číslice a podtržítka; nesmí začínat číslicí ani být klíčovým slovem jazyka Python.</translation>
    </message>
    <message>
        <source>Variable Name</source>
        <translation>Název proměnné</translation>
    </message>
</context>
<context>
    <name>VariableDropDown</name>
    <message>
        <source>This is a text. Make it a number with int() or float().</source>
        <translation>Toto je text. Číslo z něj udělá int() nebo float().</translation>
    </message>
    <message>
        <source>{} has no value yet. Run the blocks before this one, or correct the name.</source>
        <translation>{} ještě nemá hodnotu. Spusťte bloky před tímto, nebo opravte název.</translation>
    </message>
    <message>
        <source>Note: {text}</source>
        <translation>Upozornění: {text}</translation>
    </message>
    <message>
        <source>Result ({type}): {value!r}</source>
        <translation>Výsledek ({type}): {value!r}</translation>
    </message>
    <message>
        <source>Result ({type}): {value!r}
{error}</source>
        <translation>Výsledek ({type}): {value!r}
{error}</translation>
    </message>
    <message>
        <source>Use AI to generate expression</source>
        <translation>Generovat výraz pomocí AI</translation>
    </message>
    <message>
        <source>This is calculated. For the text, type it in quotes: {text}</source>
        <translation>Toto se počítá. Chcete-li text, napište ho v uvozovkách: {text}</translation>
    </message>
    <message>
        <source>Numbers are calculated with a point: {text}</source>
        <translation>Při výpočtu se píše desetinná tečka: {text}</translation>
    </message>
    <message>
        <source>This is a text, so it is always true. Compare something: $status == open</source>
        <translation>Toto je text, a ten platí vždy. Něco porovnejte: $stav == otevřeno</translation>
    </message>
    <message>
        <source>This is a text, so it is always true. Did you mean {text}?</source>
        <translation>Toto je text, a ten platí vždy. Mysleli jste {text}?</translation>
    </message>
    <message>
        <source>This is only a text. Type a variable, as in {text}</source>
        <translation>Toto je jen text. Zadejte proměnnou, například {text}</translation>
    </message>
</context>
<context>
    <name>VariableNoticeWidget</name>
    <message>
        <source>A variable with this name already exists.</source>
        <translation>Proměnná s tímto názvem již existuje.</translation>
    </message>
</context>
<context>
    <name>VariablePreviewDialog</name>
    <message>
        <source>Close</source>
        <translation>Zavřít</translation>
    </message>
    <message>
        <source>Copied!</source>
        <translation>Zkopírováno!</translation>
    </message>
    <message>
        <source>Copy</source>
        <translation>Kopírovat</translation>
    </message>
</context>
<context>
    <name>VariableTreeView</name>
    <message>
        <source>Copy Path</source>
        <translation>Kopírovat cestu</translation>
    </message>
    <message>
        <source>Copy Value</source>
        <translation>Kopírovat hodnotu</translation>
    </message>
    <message>
        <source>Copy Variable</source>
        <translation>Kopírovat proměnnou</translation>
    </message>
    <message>
        <source>Could not paste the following variables (unsupported types):
{names}</source>
        <translation>Nelze vložit následující proměnné (nepodporované typy):
{names}</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Smazat</translation>
    </message>
    <message>
        <source>Loop Over</source>
        <translation>Cyklit přes</translation>
    </message>
    <message>
        <source>Paste Variable</source>
        <translation>Vložit proměnnou</translation>
    </message>
    <message>
        <source>Show Value</source>
        <translation>Zobrazit hodnotu</translation>
    </message>
</context>
<context>
    <name>VariableWidget</name>
    <message>
        <source>Copy All</source>
        <translation>Kopírovat vše</translation>
    </message>
    <message>
        <source>Copy All Variables</source>
        <translation>Kopírovat všechny proměnné</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Formulář</translation>
    </message>
    <message>
        <source>Prompt</source>
        <translation>Vstup</translation>
    </message>
    <message>
        <source>Reset Variables To Default</source>
        <translation>Obnovit výchozí stav proměnných</translation>
    </message>
    <message>
        <source>Reset to default</source>
        <translation>Obnovit výchozí stav</translation>
    </message>
    <message>
        <source>Show Prompt</source>
        <translation>Zobrazit výzvu</translation>
    </message>
    <message>
        <source>Variables</source>
        <translation>Proměnné</translation>
    </message>
</context>
<context>
    <name>variant_name</name>
    <message>
        <source> -- None --</source>
        <translation> -- Nic --</translation>
    </message>
    <message>
        <source> -- Select --</source>
        <translation> -- Vybrat --</translation>
    </message>
    <message>
        <source>Above</source>
        <translation>Nad</translation>
    </message>
    <message>
        <source>Area</source>
        <translation>Oblast</translation>
    </message>
    <message>
        <source>Below</source>
        <translation>Pod</translation>
    </message>
    <message>
        <source>Boolean</source>
        <translation>Ano nebo ne</translation>
    </message>
    <message>
        <source>Button</source>
        <translation>Tlačítko</translation>
    </message>
    <message>
        <source>CheckBox</source>
        <translation>Zaškrtávací pole</translation>
    </message>
    <message>
        <source>Clipboard</source>
        <translation>Schránka</translation>
    </message>
    <message>
        <source>CustomBox</source>
        <translation>Vlastní box</translation>
    </message>
    <message>
        <source>Decimal number</source>
        <translation>Desetinné číslo</translation>
    </message>
    <message>
        <source>Email Account (SMTP)</source>
        <translation>E-mailový účet (SMTP)</translation>
    </message>
    <message>
        <source>File</source>
        <translation>Soubor</translation>
    </message>
    <message>
        <source>Icon</source>
        <translation>Ikona</translation>
    </message>
    <message>
        <source>Image</source>
        <translation>Obrázek</translation>
    </message>
    <message>
        <source>Input</source>
        <translation>Vstup</translation>
    </message>
    <message>
        <source>Integer</source>
        <translation>Celé číslo</translation>
    </message>
    <message>
        <source>OnTheLeft</source>
        <translation>Nalevo od</translation>
    </message>
    <message>
        <source>OnTheRight</source>
        <translation>Napravo od</translation>
    </message>
    <message>
        <source>RadioButton</source>
        <translation>Rádiové tlačítko</translation>
    </message>
    <message>
        <source>RegexText</source>
        <translation>Text podle vzoru</translation>
    </message>
    <message>
        <source>Screen</source>
        <translation>Obrazovka</translation>
    </message>
    <message>
        <source>String</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>Tarvik Cloud</source>
        <translation>Tarvik Cloud</translation>
    </message>
    <message>
        <source>Text</source>
        <translation>Text</translation>
    </message>
    <message>
        <source>TextArea</source>
        <translation>Textová oblast</translation>
    </message>
    <message>
        <source>Variable</source>
        <translation>Proměnná</translation>
    </message>
    <message>
        <source>[IMAP] Basic Auth</source>
        <translation>[IMAP] Základní ověření</translation>
    </message>
    <message>
        <source>[IMAP] Exchange</source>
        <translation>[IMAP] Exchange</translation>
    </message>
    <message>
        <source>[IMAP] Outlook OAuth2</source>
        <translation>[IMAP] Outlook OAuth2</translation>
    </message>
    <message>
        <source>[SMTP] Basic Auth</source>
        <translation>[SMTP] Základní ověření</translation>
    </message>
    <message>
        <source>[SMTP] Exchange</source>
        <translation>[SMTP] Exchange</translation>
    </message>
    <message>
        <source>[SMTP] Outlook OAuth2</source>
        <translation>[SMTP] Outlook OAuth2</translation>
    </message>
</context>
<context>
    <name>VarTypeWidget</name>
    <message>
        <source>boolean</source>
        <translation>logická hodnota</translation>
    </message>
    <message>
        <source>decimal number</source>
        <translation>desetinné číslo</translation>
    </message>
    <message>
        <source>Decimal number.</source>
        <translation>Desetinné číslo.</translation>
    </message>
    <message>
        <source>Dictionary with text keys and any values.</source>
        <translation>Slovník s textovými klíči a libovolnými hodnotami.</translation>
    </message>
    <message>
        <source>Example: {}</source>
        <translation>Příklad: {}</translation>
    </message>
    <message>
        <source>File or folder path.</source>
        <translation>Cesta k souboru nebo složce.</translation>
    </message>
    <message>
        <source>key-value</source>
        <translation>klíč-hodnota</translation>
    </message>
    <message>
        <source>Key-value pairs.</source>
        <translation>Dvojice klíč-hodnota.</translation>
    </message>
    <message>
        <source>key-value[text, any]</source>
        <translation>klíč-hodnota[text, cokoli]</translation>
    </message>
    <message>
        <source>List of decimal numbers.</source>
        <translation>Seznam desetinných čísel.</translation>
    </message>
    <message>
        <source>List of key-value pairs.</source>
        <translation>Seznam dvojic klíč-hodnota.</translation>
    </message>
    <message>
        <source>List of text values.</source>
        <translation>Seznam textů.</translation>
    </message>
    <message>
        <source>List of True/False values.</source>
        <translation>Seznam logických hodnot.</translation>
    </message>
    <message>
        <source>List of whole numbers.</source>
        <translation>Seznam celých čísel.</translation>
    </message>
    <message>
        <source>list[boolean]</source>
        <translation>seznam[logická hodnota]</translation>
    </message>
    <message>
        <source>list[decimal number]</source>
        <translation>seznam[desetinné číslo]</translation>
    </message>
    <message>
        <source>list[key-value]</source>
        <translation>seznam[klíč-hodnota]</translation>
    </message>
    <message>
        <source>list[text]</source>
        <translation>seznam[text]</translation>
    </message>
    <message>
        <source>list[whole number]</source>
        <translation>seznam[celé číslo]</translation>
    </message>
    <message>
        <source>path</source>
        <translation>cesta</translation>
    </message>
    <message>
        <source>text</source>
        <translation>text</translation>
    </message>
    <message>
        <source>Text value.</source>
        <translation>Textová hodnota.</translation>
    </message>
    <message>
        <source>True or False value.</source>
        <translation>Pravda nebo nepravda.</translation>
    </message>
    <message>
        <source>whole number</source>
        <translation>celé číslo</translation>
    </message>
    <message>
        <source>Whole number.</source>
        <translation>Celé číslo.</translation>
    </message>
</context>
<context>
    <name>vault_entry_forms</name>
    <message>
        <source>Auth method:</source>
        <translation>Metoda ověření:</translation>
    </message>
    <message>
        <source>Authority URL</source>
        <translation>URL autority</translation>
    </message>
    <message>
        <source>Auto</source>
        <translation>Automaticky</translation>
    </message>
    <message>
        <source>Client ID</source>
        <translation>ID klienta</translation>
    </message>
    <message>
        <source>Client secret</source>
        <translation>Tajný klíč klienta</translation>
    </message>
    <message>
        <source>Connection successful.</source>
        <translation>Připojení bylo úspěšné.</translation>
    </message>
    <message>
        <source>Disable SSL verification</source>
        <translation>Zakázat ověření SSL</translation>
    </message>
    <message>
        <source>Email address</source>
        <translation>Emailová adresa</translation>
    </message>
    <message>
        <source>IMAP — for receiving emails (reading the inbox).</source>
        <translation>IMAP — pro přijímání emailů (čtení příchozí pošty).</translation>
    </message>
    <message>
        <source>Password</source>
        <translation>Heslo</translation>
    </message>
    <message>
        <source>Port</source>
        <translation>Port</translation>
    </message>
    <message>
        <source>Receiving (IMAP)</source>
        <translation>Přijímání (IMAP)</translation>
    </message>
    <message>
        <source>SMTP — for sending emails (outgoing mail).</source>
        <translation>SMTP — pro odesílání emailů (odchozí pošta).</translation>
    </message>
    <message>
        <source>Send-as email</source>
        <translation>Adresa odesílatele (send-as)</translation>
    </message>
    <message>
        <source>Sender name</source>
        <translation>Jméno odesílatele</translation>
    </message>
    <message>
        <source>Sending (SMTP)</source>
        <translation>Odesílání (SMTP)</translation>
    </message>
    <message>
        <source>Server</source>
        <translation>Server</translation>
    </message>
    <message>
        <source>StartTLS</source>
        <translation>StartTLS</translation>
    </message>
    <message>
        <source>Test IMAP</source>
        <translation>Otestovat IMAP</translation>
    </message>
    <message>
        <source>Test SMTP</source>
        <translation>Otestovat SMTP</translation>
    </message>
    <message>
        <source>Testing…</source>
        <translation>Testování…</translation>
    </message>
    <message>
        <source>Treat "Server" as service endpoint</source>
        <translation>Považovat „Server“ za koncový bod služby</translation>
    </message>
    <message>
        <source>Use the same credentials for receiving (IMAP) and sending (SMTP)</source>
        <translation>Použít stejné přihlašovací údaje pro přijímání (IMAP) i odesílání (SMTP)</translation>
    </message>
    <message>
        <source>Username</source>
        <translation>Uživatelské jméno</translation>
    </message>
</context>
<context>
    <name>VaultDialog</name>
    <message>
        <source> Add</source>
        <translation> Přidat</translation>
    </message>
    <message>
        <source> Close</source>
        <translation> Zavřít</translation>
    </message>
    <message>
        <source>A key can't contain a comma.</source>
        <translation>Klíč nesmí obsahovat čárku.</translation>
    </message>
    <message>
        <source>Actions</source>
        <translation>Akce</translation>
    </message>
    <message>
        <source>Add Secret</source>
        <translation>Přidat tajemství</translation>
    </message>
    <message>
        <source>Are you sure you want to delete the secret '{key}'?</source>
        <translation>Opravdu chcete smazat tajemství '{key}'?</translation>
    </message>
    <message>
        <source>Both Key and value are required.</source>
        <translation>Klíč i hodnota jsou povinné.</translation>
    </message>
    <message>
        <source>Confirm Delete</source>
        <translation>Potvrdit smazání</translation>
    </message>
    <message>
        <source>Confirm Overwrite</source>
        <translation>Potvrdit přepsání</translation>
    </message>
    <message>
        <source>Copy key</source>
        <translation>Kopírovat klíč</translation>
    </message>
    <message>
        <source>Delete</source>
        <translation>Smazat</translation>
    </message>
    <message>
        <source>Delete secret</source>
        <translation>Smazat tajemství</translation>
    </message>
    <message>
        <source>Edit</source>
        <translation>Upravit</translation>
    </message>
    <message>
        <source>Edit Secret</source>
        <translation>Upravit tajemství</translation>
    </message>
    <message>
        <source>Edit secret value</source>
        <translation>Upravit hodnotu tajemství</translation>
    </message>
    <message>
        <source>Email Account</source>
        <translation>E-mailový účet</translation>
    </message>
    <message>
        <source>Export Vault</source>
        <translation>Exportovat trezor</translation>
    </message>
    <message>
        <source>Export keys and their values to a .vault file — keep this file secret</source>
        <translation>Exportovat klíče a jejich hodnoty do souboru .vault — uchovávejte tento soubor v tajnosti</translation>
    </message>
    <message>
        <source>Hide secret value</source>
        <translation>Skrýt hodnotu tajemství</translation>
    </message>
    <message>
        <source>Import Vault</source>
        <translation>Importovat trezor</translation>
    </message>
    <message>
        <source>Import keys and values from a .vault file</source>
        <translation>Importovat klíče a hodnoty ze souboru .vault</translation>
    </message>
    <message>
        <source>Invalid Input</source>
        <translation>Neplatný vstup</translation>
    </message>
    <message>
        <source>Key:</source>
        <translation>Klíč:</translation>
    </message>
    <message>
        <source>Passphrase of the file:</source>
        <translation>Heslo souboru:</translation>
    </message>
    <message>
        <source>Passphrase that opens the file:</source>
        <translation>Heslo, které soubor otevře:</translation>
    </message>
    <message>
        <source>Password</source>
        <translation>Heslo</translation>
    </message>
    <message>
        <source>Password:</source>
        <translation>Heslo:</translation>
    </message>
    <message>
        <source>Restricted Key</source>
        <translation>Omezený klíč</translation>
    </message>
    <message>
        <source>Secret '{key}' already exists. Do you want to overwrite it?</source>
        <translation>Tajemství '{key}' již existuje. Chcete ho přepsat?</translation>
    </message>
    <message>
        <source>Secret Key</source>
        <translation>Tajný klíč</translation>
    </message>
    <message>
        <source>Secrets are stored securely in the OS keyring on this device and are never saved to the project file. Each project has its own isolated vault — keys and values are scoped to this project.</source>
        <translation>Tajemství jsou bezpečně uložena v klíčence operačního systému na tomto zařízení a nikdy se neukládají do souboru projektu. Každý projekt má vlastní izolovaný trezor — klíče a hodnoty jsou vázány na tento projekt.</translation>
    </message>
    <message>
        <source>Secure Vault</source>
        <translation>Bezpečný trezor</translation>
    </message>
    <message>
        <source>Security Warning</source>
        <translation>Bezpečnostní varování</translation>
    </message>
    <message>
        <source>Show secret value</source>
        <translation>Zobrazit hodnotu tajemství</translation>
    </message>
    <message>
        <source>The exported file will contain all secret values, protected by a passphrase. Whoever knows the passphrase can read them.

Do not share this file publicly or commit it to version control.</source>
        <translation>Exportovaný soubor bude obsahovat všechny tajné hodnoty chráněné heslem. Kdo heslo zná, může je přečíst.

Tento soubor veřejně nesdílejte ani jej neukládejte do správy verzí.</translation>
    </message>
    <message>
        <source>The file '{}' already exists. Do you want to overwrite it?</source>
        <translation>Soubor '{}' již existuje. Chcete ho přepsat?</translation>
    </message>
    <message>
        <source>The same passphrase again:</source>
        <translation>Stejné heslo ještě jednou:</translation>
    </message>
    <message>
        <source>The two passphrases were different. Passphrase that opens the file:</source>
        <translation>Zadaná hesla se lišila. Heslo, které soubor otevře:</translation>
    </message>
    <message>
        <source>This key name is reserved.</source>
        <translation>Tento název klíče je rezervován.</translation>
    </message>
    <message>
        <source>Type in a passphrase. It opens the file:</source>
        <translation>Zadejte heslo. Otevírá soubor:</translation>
    </message>
    <message>
        <source>Type:</source>
        <translation>Typ:</translation>
    </message>
    <message>
        <source>Value</source>
        <translation>Hodnota</translation>
    </message>
</context>
<context>
    <name>WaitTimeCombo</name>
    <message>
        <source>Default</source>
        <translation>Výchozí</translation>
    </message>
</context>
<context>
    <name>WaitTimeWidget</name>
    <message>
        <source>Default</source>
        <translation>Výchozí</translation>
    </message>
    <message>
        <source>Disabled</source>
        <translation>Vypnuté</translation>
    </message>
    <message>
        <source>Milliseconds</source>
        <translation>Milisekundy</translation>
    </message>
    <message>
        <source>Seconds</source>
        <translation>Sekundy</translation>
    </message>
</context>
<context>
    <name>WeeklyScheduleWidget</name>
    <message>
        <source>Every {} at {:02d}:{:02d}.</source>
        <translation>Každé {} v {:02d}:{:02d}.</translation>
    </message>
    <message>
        <source>Form</source>
        <translation>Týdenní spouštění</translation>
    </message>
    <message>
        <source>Friday</source>
        <translation>Pátek</translation>
    </message>
    <message>
        <source>Invalid configuration. At least one day must be selected.</source>
        <translation>Neplatná konfigurace. Musí být vybrán alespoň jeden den.</translation>
    </message>
    <message>
        <source>Monday</source>
        <translation>Pondělí</translation>
    </message>
    <message>
        <source>Run on Days</source>
        <translation>Spustit ve dnech</translation>
    </message>
    <message>
        <source>Saturday</source>
        <translation>Sobota</translation>
    </message>
    <message>
        <source>Start time:</source>
        <translation>Čas spuštění:</translation>
    </message>
    <message>
        <source>Sunday</source>
        <translation>Neděle</translation>
    </message>
    <message>
        <source>Thursday</source>
        <translation>Čtvrtek</translation>
    </message>
    <message>
        <source>Time to run the task.</source>
        <translation>Čas spuštění úkolu.</translation>
    </message>
    <message>
        <source>Tuesday</source>
        <translation>Úterý</translation>
    </message>
    <message>
        <source>Wednesday</source>
        <translation>Středa</translation>
    </message>
</context>
<context>
    <name>AIAssistant</name>
    <message>
        <source>{}: what the AI wrote for "{}" doesn't fit there and was left out.</source>
        <translation>{}: Co AI napsala pro „{}“, se tam nehodí a bylo vynecháno.</translation>
    </message>
    <message>
        <source>{}: the AI doesn't know the hidden text in "{}". Please enter it.</source>
        <translation>{}: AI nezná skrytý text v poli „{}“. Zadejte ho prosím.</translation>
    </message>
</context>
<context>
    <name>ProjectManager</name>
    <message>
        <source>'{}' can't be opened: it is no scenario, or a part of it is lost.</source>
        <translation>Soubor '{}' nelze otevřít: není to scénář, nebo jeho část chybí.</translation>
    </message>
</context>
<context>
    <name>CsvCommandResult</name>
    <message>
        <source>List of rows</source>
        <translation>Seznam řádků</translation>
    </message>
    <message>
        <source>Table of pandas, for Python code</source>
        <translation>Tabulka pandas, pro kód v Pythonu</translation>
    </message>
</context>
<context>
    <name>ScrollDirection</name>
    <message>
        <source>Up</source>
        <translation>Nahoru</translation>
    </message>
    <message>
        <source>Down</source>
        <translation>Dolů</translation>
    </message>
</context>
<context>
    <name>ScrollOption</name>
    <message>
        <source>Mouse wheel up</source>
        <translation>Kolečkem nahoru</translation>
    </message>
    <message>
        <source>Mouse wheel down</source>
        <translation>Kolečkem dolů</translation>
    </message>
    <message>
        <source>Page up</source>
        <translation>O stránku nahoru</translation>
    </message>
    <message>
        <source>Page down</source>
        <translation>O stránku dolů</translation>
    </message>
</context>
<context>
    <name>NotificationType</name>
    <message>
        <source>Inactive</source>
        <translation>Neaktivní</translation>
    </message>
    <message>
        <source>Info</source>
        <translation>Informace</translation>
    </message>
    <message>
        <source>Success</source>
        <translation>Úspěch</translation>
    </message>
    <message>
        <source>Warning</source>
        <translation>Varování</translation>
    </message>
    <message>
        <source>Error</source>
        <translation>Chyba</translation>
    </message>
</context>
<context>
    <name>field_help</name>
    <message>
        <source>Archive</source>
        <translation>Archiv</translation>
    </message>
    <message>
        <source>Body of the email</source>
        <translation>Text emailu</translation>
    </message>
    <message>
        <source>Example (regex): .*ODR.*; .*OD_24_.*</source>
        <translation>Příklad (regulární výrazy): .*ODR.*; .*OD_24_.*</translation>
    </message>
    <message>
        <source>Example: 'Invoice-id: ' + variable_name or 'My message with text'</source>
        <translation>Příklad: 'Faktura: ' + nazev_promenne nebo 'Moje zpráva'</translation>
    </message>
    <message>
        <source>Example: /my/local/folder</source>
        <translation>Příklad: /moje/mistni/slozka</translation>
    </message>
    <message>
        <source>Example: /my/remote/folder</source>
        <translation>Příklad: /moje/vzdalena/slozka</translation>
    </message>
    <message>
        <source>Example: /path/to/file.csv</source>
        <translation>Příklad: /cesta/k/souboru.csv</translation>
    </message>
    <message>
        <source>Example: /path/to/file.pdf</source>
        <translation>Příklad: /cesta/k/souboru.pdf</translation>
    </message>
    <message>
        <source>Example: /path/to/image.png</source>
        <translation>Příklad: /cesta/k/obrazku.png</translation>
    </message>
    <message>
        <source>Example: /path/to/local/file.txt</source>
        <translation>Příklad: /cesta/k/mistnimu/souboru.txt</translation>
    </message>
    <message>
        <source>Example: /path/to/remote/file.txt</source>
        <translation>Příklad: /cesta/ke/vzdalenemu/souboru.txt</translation>
    </message>
    <message>
        <source>Example: ITEM1234; FANCY_ITEM; 732169</source>
        <translation>Příklad: ITEM1234; FANCY_ITEM; 732169</translation>
    </message>
    <message>
        <source>Example: SELECT * FROM table</source>
        <translation>Příklad: SELECT * FROM tabulka</translation>
    </message>
    <message>
        <source>Example: SQLDB1</source>
        <translation>Příklad: SQLDB1</translation>
    </message>
    <message>
        <source>Example: ann@example.com; bob@example.com</source>
        <translation>Příklad: ann@example.com; bob@example.com</translation>
    </message>
    <message>
        <source>Example: ann@example.com; bob@example.com; ...</source>
        <translation>Příklad: ann@example.com; bob@example.com; ...</translation>
    </message>
    <message>
        <source>Example: db.example.com</source>
        <translation>Příklad: db.example.com</translation>
    </message>
    <message>
        <source>Example: notepad.exe test.txt</source>
        <translation>Příklad: notepad.exe test.txt</translation>
    </message>
    <message>
        <source>Example: param1=a; param2=b, ...</source>
        <translation>Příklad: param1=a; param2=b, ...</translation>
    </message>
    <message>
        <source>Extract person's age, name and address from the document.</source>
        <translation>Vyčti z dokumentu věk, jméno a adresu osoby.</translation>
    </message>
    <message>
        <source>For shared folder method, shared folder must be enabled in robot settings in order to work.</source>
        <translation>Přenos přes sdílenou složku vyžaduje, aby byla v nastavení robota zadána.</translation>
    </message>
    <message>
        <source>INBOX</source>
        <translation>INBOX</translation>
    </message>
    <message>
        <source>Keeps the report in the folder of the logs too, as a page and as plain text.</source>
        <translation>Uchová report také ve složce logů, jako stránku i jako prostý text.</translation>
    </message>
    <message>
        <source>Messages with the same ID stand in one section of the report; without one, in the first. Nobody sees the ID, so two sections may have the same title. An expression, such as one with the ID of an e-mail, makes a section for each pass of a loop.</source>
        <translation>Zprávy se stejným ID stojí v jedné sekci reportu, zprávy bez ID v první. ID nikdo nevidí, takže dvě sekce mohou mít stejný nadpis. Výraz, například s ID emailu, vytvoří sekci pro každý průchod cyklem.</translation>
    </message>
    <message>
        <source>Optional note prepended to the forwarded email</source>
        <translation>Text nad přeposlaným emailem (nepovinný)</translation>
    </message>
    <message>
        <source>Sends image's context to the AI model for better results.</source>
        <translation>Pošle s obrázkem i jeho kontext, aby AI odpovídala lépe.</translation>
    </message>
    <message>
        <source>Stands in place of the type's name.</source>
        <translation>Stojí na místě názvu druhu.</translation>
    </message>
    <message>
        <source>The report shows Markdown: **bold**, *italic*, [links](https://example.com).</source>
        <translation>Report zobrazuje Markdown: **tučně**, *kurzívou*, [odkazy](https://example.com).</translation>
    </message>
    <message>
        <source>The title of the section. The first message with the ID decides it; without a title it is the ID.</source>
        <translation>Nadpis sekce. Určuje ho první zpráva s tímto ID; bez nadpisu je to ID.</translation>
    </message>
    <message>
        <source>email_client</source>
        <translation>email_client</translation>
    </message>
    <message>
        <source>emails</source>
        <translation>emails</translation>
    </message>
    <message>
        <source>emails_data</source>
        <translation>emails_data</translation>
    </message>
    <message>
        <source>variable holding an EmailMessage</source>
        <translation>proměnná s emailem, například z cyklu</translation>
    </message>
    <message>
        <source>Example: 01234567-89ab-cdef-0123-456789abcdef</source>
        <translation>Příklad: 01234567-89ab-cdef-0123-456789abcdef</translation>
    </message>
    <message>
        <source>Example: COMPANY\ann</source>
        <translation>Příklad: FIRMA\ann</translation>
    </message>
    <message>
        <source>Example: CONSTANTS[key]</source>
        <translation>Příklad: CONSTANTS[key]</translation>
    </message>
    <message>
        <source>Example: ann@example.com</source>
        <translation>Příklad: ann@example.com</translation>
    </message>
    <message>
        <source>Example: exchange.example.com</source>
        <translation>Příklad: exchange.example.com</translation>
    </message>
    <message>
        <source>Example: https://login.microsoftonline.com/common</source>
        <translation>Příklad: https://login.microsoftonline.com/common</translation>
    </message>
    <message>
        <source>Example: imap.example.com</source>
        <translation>Příklad: imap.example.com</translation>
    </message>
    <message>
        <source>Example: smtp.example.com</source>
        <translation>Příklad: smtp.example.com</translation>
    </message>
    <message>
        <source>Use this if you want to send email from a shared mailbox.</source>
        <translation>Pro odesílání ze sdílené schránky.</translation>
    </message>
    <message>
        <source>An e-mail account of the vault, through which the report is sent.</source>
        <translation>E-mailový účet z trezoru, přes který se report odešle.</translation>
    </message>
    <message>
        <source>The report is in this language, however it is sent.</source>
        <translation>Report je v tomto jazyce, ať se odešle jakkoli.</translation>
    </message>
</context>
</TS>
